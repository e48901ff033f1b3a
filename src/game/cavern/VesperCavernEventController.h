#pragma once

#include "Feature.h"
#include "cavern/CavernLevels.h"
#include "events/EventsBallanceData.h"
#include "popups/OwnedPopup.h"

class GameEvent;
class IntroLevelPopup;
class ShelfButton;
class VesperCavernUIController;
struct IntroLevelPopupResultEventArg;

// The Vesper Cavern: a live event at a place of its own, with its own levels and with lanterns instead of
// lives. Three pillars of guardians sleep there. Each level won wakes one guardian, a lost one sends the
// whole pillar back to sleep, and a pillar that is awake gives its chest away.
//
// The player's state holds how many levels he has won and which chest he is still to get. So a chest is paid
// exactly once, even if the game is cut off.
class VesperCavernEventController : public Feature {
public:
    explicit VesperCavernEventController(Heart& game);
    ~VesperCavernEventController() override;
    void begin() override;

    // For the statistics: the player sees the announcement, enters the cavern for the first time in
    // this run of the event, takes a chest.
    Event<const GameEvent&> OnAnnounced, OnFirstEntered;
    Event<const GameEvent&, const Chest&> OnRewarded;

    // ---- How far the player is ------------------------------------------------------------------
    [[nodiscard]] bool isEventActive() const;
    [[nodiscard]] int getCurrentMileStone() const;           // the pillar that is to wake next, from 0
    [[nodiscard]] int getMileStoneCurrentLevelID() const;    // the next level at that pillar, from 1
    [[nodiscard]] int getCurrentLevelMileStone() const;      // the pillar of the level that was won last
    [[nodiscard]] int getLastrewardedProgressValue() const;  // levels won before the current pillar

    // ---- The place ------------------------------------------------------------------------------
    void OpenVesperCavernUI();
    void CloseUIController();  // back to the island
    void ShowButtons(bool show);
    void PlayVesperCavern();  // the next level, or lanterns for it
    void OpenVesperCavernLanternsPopup();
    // Sells new light, or shows the gifts that wait. Does nothing while a lantern is left.
    void createOutOfLanternsopup();
    void OpenVesperCavernGuidePopup();
    void OpenBank();
    [[nodiscard]] VesperCavernUIController* screen() const { return m_VesperCavernUIController.get(); }

    // ---- Its chests -----------------------------------------------------------------------------
    void CheckRewardChest();  // offers the chest that is due, if any

private:
    void listenToEvents();
    void listenToLevels();
    void onNewEvent();
    void setUIState() const;
    void announce();
    void addScreen();

    void OnLevelWin();
    void OnLevelLoose();
    void OnSwitchMetagame();
    void AddReward(const Chest& chest);
    void onRewardTaken(int mileStone);
    void fallBack();  // to the first level at the current pillar
    void drawLevel();
    void replaceLostLevel();
    void set(WhiteboardPredefinedId key, int value);
    [[nodiscard]] int progress() const;
    [[nodiscard]] const std::vector<Chest>& chests() const;
    [[nodiscard]] const Chest* chestFor(int levelsWon) const;  // the chest that opens at this number, or null
    void startLevel(const IntroLevelPopupResultEventArg& chosen);
    void onTimeOver();
    void closePopups();  // all but that of a chest

    Heart& m_game;
    GameEvent* m_gameEvent = nullptr;
    CavernLevels m_levels;
    ShelfButton* m_metaGameIcon = nullptr;
    Ref<SceneObject> m_loading;  // covers everything on the way to the cavern
    std::unique_ptr<VesperCavernUIController> m_VesperCavernUIController;
    std::unique_ptr<IntroLevelPopup> m_levelPopup;
    OwnedPopup m_announcement, m_guide, m_lanterns, m_outOfLanternsPopup, m_VesperCavernRewardPopup;

    // The changes that the screen shows when the player comes back to it.
    bool m_winAnimationRequired = false, m_looseAnimationRequired = false;
    int m_finishedMileStone = -1;  // the pillar that the last win woke; -1: none
};
