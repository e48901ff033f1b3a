#pragma once

#include "scene/SceneObject.h"

class DifficultySwitch;
class Heart;
class LTAnimationsController;

// The display over the island: what the player has, and buttons. Popups hide it by requests. When the last
// request is taken back, it is there again, unless a scene has hidden it.
class IslandDisplay : public Tracked {
public:
    explicit IslandDisplay(Heart& game);
    ~IslandDisplay();

    void CreateUI(SceneObject& root);
    // Makes the back key ask whether to quit the game. Earlier screens lose the key, since the screen that
    // woke last has it.
    void takeBackKey() const;
    void updateDifficulty() const;

    void setActiveUI(bool active);
    void setActiveButtons(bool active);  // all but the top bar
    void AddHideUIRequest();
    void RemoveHideUIRequest();
    void SetActiveUpperPanel(bool active);  // for scenes that only want to show what the player has
    void AllowUserInput(bool allow);
    [[nodiscard]] bool takesInput();  // whether it is shown and its buttons can be pressed
    [[nodiscard]] bool IsMetagameUIActive() const;
    [[nodiscard]] bool CheckMapPopupButtonVisibility() const;  // true once the lesson about the map is over
    void UpdateMapPopupButtonVisibility(bool visible);

    [[nodiscard]] bool covers(const glm::vec2& screen) const;  // whether a picture of the display lies there
    [[nodiscard]] SceneObject* getPanelUITransform() const;
    [[nodiscard]] SceneObject* getImageHeartTransform() const { return m_imageHeartTransform.get(); }
    [[nodiscard]] glm::vec3 GetStarsUIPosition() const;
    [[nodiscard]] glm::vec3 GetCoinsUIPosition() const;

private:
    void show(bool active);
    void createAnimationsController(const SceneObject& panel);
    void handleOnUIButtonClick(const std::string& button);

    Heart& m_game;
    Ref<SceneObject> m_ui;  // holds the display
    std::unique_ptr<LTAnimationsController> m_LTAnimationsController;
    Ref<DifficultySwitch> m_difficultySwitch;
    Ref<SceneObject> m_starsPosition, m_coinsPosition, m_imageHeartTransform;
    bool m_isWanted = true;
    int m_hideUIRequests = 0;
};
