#pragma once

#include "LevelKind.h"
#include "LevelMoments.h"
#include "RunningLevel.h"
#include "board_view/BoardDrawer.h"
#include "level/EarlyTaps.h"
#include "level/LevelLoss.h"
#include "level/LevelReward.h"
#include "level/LevelSettingsPanel.h"
#include "level/LevelTools.h"
#include "popups/PopupController.h"
#include "ui/Presses.h"
#include "view/ILevelManager.h"

class WonAnimationSequence;

// Runs a level from its loading screen to its result. It stands between the board, the screens around
// it and the popups over it: it makes them all when a level starts, and throws them away together.
//
// A level may end, and the next one begin, from inside a click, a popup's answer or the board's own step.
class LevelManager : public RunningLevel, public ILevelManager, public PopUpListener {
public:
    explicit LevelManager(Heart& game);
    ~LevelManager() override;
    // The level manager of the current game; none before its first level.
    [[nodiscard]] static LevelManager* of(Scene& scene);

    // ---- A level's life -------------------------------------------------------------------------
    void StartLevel(const Level& level, const BoosterMap& selectedBoosters,
        const BoosterMap& infiniteBoosters, CoreGameType gameType, SceneObject* levelCamera) override;
    void RestartCurrentLevel(const BoosterMap& selected = {}, const BoosterMap& infinite = {});
    void DestroyCurrentLevel() override;
    void BackFromLevelToMeta();
    void addReplaysValue(int value);  // counts attempts at the level
    // False once the event for which the level is played is over: then it brings nothing, and costs nothing.
    [[nodiscard]] bool counts() const;
    void useUp(WhiteboardPredefinedId booster);  // takes one from the player's stock, if the level counts

    // ---- What others ask ------------------------------------------------------------------------
    [[nodiscard]] Heart& game() const { return m_game; }
    [[nodiscard]] Quorb::Board* board() const { return m_playDraw ? m_playDraw->board() : nullptr; }
    [[nodiscard]] SceneObject* levelUI() const { return m_levelUI.get(); }
    [[nodiscard]] SceneObject* boardObject() const { return m_playDraw ? &m_playDraw->object() : nullptr; }
    [[nodiscard]] DrawnBoard* boardView() const { return m_playDraw ? &m_playDraw->view() : nullptr; }
    [[nodiscard]] Quorb::BoardDrawer* drawer() const { return m_playDraw.get(); }
    [[nodiscard]] bool boardRests() const override;
    [[nodiscard]] ObjectsProvider& templates() { return m_templates; }
    [[nodiscard]] CoreGameType GameType() const override { return m_kind->type; }
    [[nodiscard]] const LevelKind& kind() const { return *m_kind; }
    [[nodiscard]] bool IsLegendaryArena() const { return GameType() == CoreGameType::Legendary; }
    [[nodiscard]] PlayedLevel played() const { return {GameType(), GetCurrentLevel(), m_lastlevelAttempt}; }
    [[nodiscard]] int difficulty() const;  // 0 normal, 1 hard
    [[nodiscard]] int wonDifficulty() const { return m_wonDifficulty; }
    [[nodiscard]] int GetCurrentLevelForPlayerUI() const { return GetCurrentLevel(); }
    // The moves that are on offer now.
    [[nodiscard]] const PurchaseData* getCurrentPurchaseData() const {
        return m_loss.getCurrentPurchaseData();
    }
    [[nodiscard]] int GetGoldCups() const;
    [[nodiscard]] int getCurrentCoinsReward() const override;
    [[nodiscard]] const std::string& rewardPackage() const { return m_reward.package(); }

    // ---- Taps -----------------------------------------------------------------------------------
    // A lesson may take over the taps on the board's cells, until it gives them back.
    using GameClickHandler = std::function<void(int x, int y)>;
    void OverrideGameClickHandler(GameClickHandler handler) { m_onGameClick = std::move(handler); }
    void RestoreGameClickHandler() { m_onGameClick = {}; }
    [[nodiscard]] bool HasOpenPopup() const override;
    [[nodiscard]] bool isPlaying() const;  // whether a tap on the board is a move
    bool tap(Vec2 cell);                   // false: the board isn't ready for a tap
    // While a lesson shows something, the board gives no hints.
    void OnTutorialUICreated() { ++m_activeTutorialUIAmount; }
    void OnTutorialUIDestroyed() { --m_activeTutorialUIAmount; }

    [[nodiscard]] LevelTools& tools() { return *m_tools; }

    // ---- Popups over the level ------------------------------------------------------------------
    SceneObject* openPopup(std::string_view key);  // taps wait until it is closed; none if it is already open
    void closePopups();                            // all that the player opened over the level
    void handleOpenPopup(const std::string& name) override;
    void handleClosePopup(const std::string& name) override;
    void handleSendAnimationEvent(const std::string&, const std::string&) override {}

private:
    // ---- What the board asks --------------------------------------------------------------------
    [[nodiscard]] bool isStarting() const override { return m_starting; }
    void progress(float deltaTime) override;
    [[nodiscard]] bool IsTutorialUIActive() const override { return m_activeTutorialUIAmount > 0; }
    [[nodiscard]] bool getClockBlockMode() const override { return m_blockClick; }
    [[nodiscard]] int GetCurrentLevel() const override;
    [[nodiscard]] int LevelAttept() const override { return m_lastlevelAttempt; }
    [[nodiscard]] float getChibiComboBallanceMultiplier() const override {
        return m_ballance.chibiComboMultiplier;
    }
    [[nodiscard]] ViewObject GetShovelButton() const override { return m_tools->button(BoosterKind::shovel); }
    [[nodiscard]] ViewObject GetLegendaryShovelButton() const override {
        return m_tools->button(BoosterKind::legendaryShovel);
    }
    void gameClick(int x, int y) override;
    void setClickBlockMode(bool blocked) override { m_blockClick = blocked; }
    void onBoardClick() override {
        m_tapTaken = true;
        m_settings->close();
    }
    void onOutsideOfBoardClick() override {
        m_tools->pressedBeside();
        m_settings->closeAfterPressOutside();
    }
    void OnOutOfMoveTime() override { m_loss.OnOutOfMoveTime(); }
    void OnWin() override;
    void payForWin();
    void OnTurnMade() override;
    void OnPieceRemove(Piece& piece, Piece* trigger) override {
        m_game.levelMoments.pieceGone(piece, trigger);
    }
    int onPowerUpExplode(EPieceType powerUp) override;
    int OnRainbowExplode() override;
    void StopCurrentState() override;
    void ReportBoosterActivation(std::string_view product) override {
        m_game.levelMoments.boosterUsed(product);
    }
    void ReportBoosterGenerated(EPieceType powerUp) override { m_game.levelMoments.powerUpMade(powerUp); }
    void ReportBoosterCreated(EPieceType powerUp) override { m_game.levelMoments.powerUpMade(powerUp); }
    void ReportBoosterExploded(EPieceType powerUp) override { m_game.levelMoments.powerUpWentOff(powerUp); }
    void ReportBoostersExplosion(int count) override { m_game.levelMoments.powerUpsOfTurn(count); }
    void ReportDoubleChibiExplosion() override { m_game.levelMoments.pearlsJoined(); }
    void ReportProductReceived(std::string_view product, int count) override {
        m_game.levelMoments.productEarned(product, count);
    }
    void ReportHardEmitToEasy(int level, int attempt) override;
    void ReportNonFatal(std::string_view message, const std::string& details) override;
    [[nodiscard]] int getRewardData(EPieceType type) const override { return m_ballance.getRewardData(type); }
    void addCoinsToReward(int coins) override { m_reward.addCoinsToReward(coins); }
    void ActivateNoMovesObject(float delay, float duration) override;
    void ActivateReshuffleObject(float delay, float duration) override;
    void ActivateNoSwitchObject(float delay, float duration) override;

    // ---- Start ----------------------------------------------------------------------------------
    SceneObject& makeForLevel(std::string_view key);
    SceneObject& makeScreen(std::string_view key, Camera& camera, float distance);
    void makeLevelUI(Camera& camera);
    void makeBoard(const Level& level, Camera& camera);
    void resetReplaysValue();
    void openLevelLoadingScreen();
    void endOfStartProcess();
    void placeSelectedBoosters();
    void payForBoosters();

    // ---- Play -----------------------------------------------------------------------------------
    void handleButtonClicked(const std::string& buttonName);
    void handleSkipClick();
    void showNote(std::string_view name, float delay, float duration, std::function<void()> onEnd = {});

    Heart& m_game;
    AssetManager& m_assetManager;
    Whiteboard& m_whiteboard;
    LevelBalance m_ballance;
    ObjectsProvider m_templates;
    LevelLoss m_loss;

    // The parts of the running level.
    std::vector<Ref<SceneObject>> m_levelObjects, m_popups;
    Ref<SceneObject> m_levelUI;
    Ref<Quorb::BoardDrawer> m_playDraw;
    Ref<WonAnimationSequence> m_sequence;
    std::optional<LevelSettingsPanel> m_settings;
    std::optional<LevelTools> m_tools;
    const LevelKind* m_kind = &kindOf(CoreGameType::Regular);
    BoosterMap m_selectedBoosters, m_infiniteBoosters;
    // Boosters that are on the board already, and are paid for with the first move.
    std::vector<WhiteboardPredefinedId> m_unpaidBoosters;
    LevelReward m_reward;
    int m_lastlevelAttempt = 1;
    int m_wonDifficulty = 0;  // kept, because a win moves on to the next level's number
    int m_opensPopupsCount = 0;
    GameClickHandler m_onGameClick;  // empty: the board gets the taps
    EarlyTaps m_earlyTaps{*this};
    bool m_tapTaken = false;
    int m_activeTutorialUIAmount = 0;
    std::optional<PressesOff> m_pressesOff;
    bool m_blockClick = false;
    bool m_LoadingBetweenLevels = false;
    bool m_starting = false;
    bool m_wined = false;
    float m_timeStamp = 0;  // seconds for which the board has been at rest while starting
};
