#pragma once

#include "Island.h"
#include "meta/CameraHandler.h"
#include "ui/OwnedPopup.h"

class DifficultySwitch;
class IdleAnimationsCtrl;
class IntroLevelPopup;
class IslandsMapPopup;
class LTAnimationsController;
class IslandNavigation;
class MetaCharacterController;
class MetagameItem;
struct IntroLevelPopupResultEventArg;

inline constexpr std::string_view META_GAME_UI = "Assets/Bundles/metagameui/MetaGameUIv4";
inline std::string characterTemplate(const std::string& name) {
    return "Assets/Bundles/Regions/metaResources/Characters/" + name;
}

// The island: the screen between levels, its display, and whoever lives on it. Everybody else reaches the island's
// managers through here.
class MetaGame : public Island {
public:
    MetaGame(Heart& game, int startIsland);
    ~MetaGame() override;
    [[nodiscard]] static MetaGame* of(Scene& scene);  // the current game's

    void CreateRegionsAndCamera() override;
    bool prepareNextPart() override;
    void LoadAllMetagameItemsInRegion(SceneObject& region);
    void InitOnce() override;
    void SetActive(bool active) override;
    [[nodiscard]] bool isMetaGameActive() const override { return m_active; }
    [[nodiscard]] int ActiveIsland() const { return m_activeIsland; }
    [[nodiscard]] int LastDiscoveredIsland() const override;
    [[nodiscard]] std::string_view music() const override;  // the story changes it
    [[nodiscard]] SceneObject* Root() const { return m_root.get(); }

    [[nodiscard]] AssetManager& assetManager() const { return m_assetManager; }

    // Travel
    bool LoadIslandActive = false;  // while its regions are being made
    void createRegion(int region);
    void UnloadCurrentIsland();
    void LoadSpecificIsland(int island, std::function<void()> onLoadingCompleted);
    void reloadIsland(int island, SceneObject* loadingPopup, std::function<void()> onLoadingCompleted);
    void ShowMapPopup(int activeIsland);
    void HandleMapPopupResult_SameIsland(const glm::vec3& new_camera_position);
    void HandleMapPopupResult_NewIsland(int islandIndex, const glm::vec3& new_camera_position);
    [[nodiscard]] bool CheckMapPopupButtonVisibility() const;  // once its lesson is over
    void UpdateMapPopupButtonVisibility(bool visible);
    std::function<bool(int area)> IsAreaOpened;  // whoever keeps the quests says so
    std::function<bool()> NoMoreQuests;          // so does he here
    std::function<void()> OpenQuests;

    // What others ask for
    std::function<bool()> PlaysScene;  // its player says so
    [[nodiscard]] bool IsPlayingQuest() const override { return PlaysScene && PlaysScene(); }
    // Whoever keeps the quests says so, as well as near whom the story has left the player; Derov where he isn't there.
    std::function<bool()> NeedsFirstCinema;
    std::function<std::string()> CameraCharacter;
    [[nodiscard]] bool IsNeedToPlayFirstCinema() const override {
        return NeedsFirstCinema && NeedsFirstCinema();
    }
    void DisableIdleAnimation() override;
    void EnableIdleAnimation() override;
    void ShowWinLoseAnimation(PlayerQuorbOutcome outcome) override;
    [[nodiscard]] IdleAnimationsCtrl* idleAnimations() const { return m_idleAnimationCtr.get(); }

    // The ground, and what stands on it
    void UpdateNavMesh();  // does nothing while regions are being made
    // None when this island has no such item.
    [[nodiscard]] MetagameItem* GetMetagameItem(const std::string& id) const;

    // Characters, by name. Where they stand is part of the player's state.
    MetaCharacterController* GetOrCreateCharacter(const std::string& name);  // none without a template
    [[nodiscard]] MetaCharacterController* GetCharacter(const std::string& name) const;
    // None when he is on another island, or nowhere.
    [[nodiscard]] std::optional<glm::vec3> getCharacterPositionFromWhiteboard(const std::string& name) const;
    void SaveCharacterToWhiteboard(const std::string& name);
    void RestoreCharacters();
    void DestroyCharacter(const std::string& name);
    [[nodiscard]] bool isValidName(const std::string& name) const;

    // The camera
    void InitCameraLimits(int island);
    void RestoreCameraLimits() { InitCameraLimits(m_activeIsland); }
    void AcceptMoveCameraByPlayer(bool accept);
    // A jump when that is next to nothing.
    void SetCameraTargetMovement(const glm::vec3& target, float duration);
    void CameraJumpToTarget(const glm::vec3& target);
    void glideBack();  // to where the story is, from wherever a scene has left the viewer
    [[nodiscard]] glm::vec3 GetCameraCurrentTarget() const;
    [[nodiscard]] std::vector<CircleCameraLimit> GetCameraLimits() const;
    void ResetCameraOrthographicSize();
    [[nodiscard]] CameraHandler* cameraHandler() const { return m_camerHandler.get(); }  // for its events

    // The display. Popups hide it by requests; it is there again when the last one is taken back.
    void setActiveUI(bool active);
    void setActiveButtons(bool active);  // all but the top bar
    void ForceShowMetaUI() override;
    void ForceHideMetaUI() override;
    void AddHideUIRequest();
    void RemoveHideUIRequest();
    void SetActiveUpperPanel(bool active);  // for screens that only want to show what the player has
    void AllowUserInput(bool allow);
    [[nodiscard]] bool IsMetagameUIActive() const;
    [[nodiscard]] SceneObject* getPanelUITransform() const;
    [[nodiscard]] SceneObject* getLivesButton() const;
    [[nodiscard]] SceneObject* getImageHeartTransform() const { return m_imageHeartTransform.get(); }
    [[nodiscard]] glm::vec3 GetStarsUIPosition() const;
    [[nodiscard]] glm::vec3 GetCoinsUIPosition() const;

    // Into a level
    void Play() { PlayRegularLevels(); }
    void PlayRegularLevels();
    void createComingSoonPopup();  // where levels or quests have come to their end

private:
    [[nodiscard]] SceneObject& regionsHolder() const;
    void registerButtons();
    [[nodiscard]] std::optional<glm::vec3> GetMainCameraInitialPosition() const;

    void CreateUI();
    void createAnimationsController(const SceneObject& panel);
    void handleOnUIButtonClick(const std::string& button) { m_game.hud.press(button); }

    void createIntroLevelPopup();
    void createOutOfLivesPopup();
    void handleIntroLevelResult(const IntroLevelPopupResultEventArg& result);

    Heart& m_game;
    AssetManager& m_assetManager;
    Whiteboard& m_whiteboard;
    std::unique_ptr<IntroLevelPopup> m_intoLevelPopup;
    std::unique_ptr<IslandsMapPopup> m_map_popup;
    OwnedPopup m_outOfLivesPopup, m_comingSoonPopup;
    std::vector<std::string> m_characterNames;  // all that there may be

    int m_activeIsland;
    int m_partsReady = 0;
    bool m_initialized = false;
    bool m_active = false;
    int m_timesShown = 0;
    Ref<SceneObject> m_root;
    Ref<CameraHandler> m_camerHandler;
    Ref<IslandNavigation> m_navigation;
    Ref<IdleAnimationsCtrl> m_idleAnimationCtr;
    std::unordered_map<std::string, Ref<MetagameItem>> m_loadedMetaGameItems;
    std::map<std::string, Ref<MetaCharacterController>> m_characters;

    Ref<SceneObject> m_ui;  // holds the display
    std::unique_ptr<LTAnimationsController> m_LTAnimationsController;
    Ref<DifficultySwitch> m_difficultySwitch;
    Ref<SceneObject> m_starsPosition, m_coinsPosition, m_imageHeartTransform;
    int m_hideUIRequests = 0;
};
