#pragma once

#include "popups/OwnedPopup.h"
#include "sea/VesperSeaChallengesManager.h"

class GameEventsManager;
class ShelfButton;
class VesperSeaUIController;
struct Chest;

// The voyage over the sea, a live event: its news, its button on the island, the map with its tasks, and five
// chests on the way. A chest that is reached waits in the player's state until he opens it, on the map or
// when the island is free.
class VesperSeaController : public Feature {
public:
    explicit VesperSeaController(Heart& game) : m_game(game) {}
    void begin() override;

    [[nodiscard]] VesperSeaChallengesManager& GetVesperSeaChallengesManager() const { return *m_tasks; }
    void OpenVesperSeaPopup() { openMap(false); }
    void OpenVesperSeaPopupInRetryPlay() { openMap(true); }  // opens the map over a popup of a level

    Event<const Chest&, int> OnRewarded;  // the chest, and its number from 1

private:
    void listenToEvents();
    void setUI();
    void showAddedPoints();
    void openAnnouncement();
    void explain();

    void openMap(bool inLevel);
    void onChallengeComplete();
    void goOn();
    void openEnding(std::string_view popup);
    [[nodiscard]] bool endIsSeen() const;

    void onChestComplete(const Chest& chest);
    [[nodiscard]] const Chest* waitingChest() const;
    bool OpenRewardPopup();  // false: no chest waits
    void AddReward();

    Heart& m_game;
    GameEventsManager* m_events = nullptr;
    GameEvent* m_gameEvent = nullptr;
    ShelfButton* m_button = nullptr;
    std::unique_ptr<VesperSeaChallengesManager> m_tasks;
    Applicant m_chestWaits;  // asks for the popup of a waiting chest
    int m_addedPoints = 0;
    int m_lastUIChallengeID = -1;  // the task that the player saw last on the map
    OwnedPopup m_announcement, m_map, m_reward, m_ending;
    Ref<VesperSeaUIController> m_shownMap;
};
