#pragma once

#include "AssetStore.h"
#include "Driver.h"
#include "board_view/BoardDrawer.h"
#include "platform/SoundsProvider.h"
#include "view/ILevelManager.h"

// One level on a screen, without the rest of the game around it.
class LevelStage : private ILevelManager {
public:
    struct Options {
        int seed = 1;
        int number = 1;  // the level's number, which decides what is unlocked
        glm::ivec2 screen{1560, 720};
        bool offScreen = true;
        Path pictures = {};  // the folder for the pictures that Driver::picture takes
    };
    LevelStage(const Level& level, const Options& options);

    Quorb::Board& restart(const Level& level, int seed);  // replaces the present board

    Engine engine;
    Driver driver;

    [[nodiscard]] Quorb::BoardDrawer& drawer() { return *m_drawer; }
    [[nodiscard]] Quorb::Board& board() { return *m_drawer->board(); }
    void tap(int x, int y);  // taps a cell as a finger would
    // Goes on until the board rests; false if it doesn't, or if the level ends first.
    bool settle(Seconds atMost = 60);
    [[nodiscard]] bool rests();

    [[nodiscard]] ObjectsProvider& templates() { return *m_templates; }
    std::function<void()> onTurn;  // called inside the board's step that ends a move

    enum class Result { playing, won, lost };
    [[nodiscard]] Result result() const { return m_result; }

private:
    [[nodiscard]] int GetCurrentLevel() const override { return m_number; }
    [[nodiscard]] float getChibiComboBallanceMultiplier() const override { return 1.5f; }
    void gameClick(int x, int y) override;
    void OnTurnMade() override {
        if (onTurn) onTurn();
    }
    void OnWin() override { m_result = Result::won; }
    void OnOutOfMoveTime() override { m_result = Result::lost; }
    void ActivateNoSwitchObject(float, float) override { m_result = Result::lost; }

    const int m_number;
    Result m_result = Result::playing;
    ComponentTypes m_types;
    AssetStore m_assets{m_types};
    std::optional<ObjectsProvider> m_templates;
    SoundsProvider m_sounds{m_assets, engine.sounds};
    Ref<Quorb::BoardDrawer> m_drawer;
    Ref<SceneObject> m_display;
};
