#pragma once

#include "data/FileMap.h"
#include "player/Whiteboard.h"

// What the back office counts as having happened to goods.
enum class ActionId {
    None = 0,  // nothing to report
    Receive = 1,
    Purchase = 3,
    PurchaseBonus = 4,
    SendLives = 5,
    SelectPreLevel = 6,
    Reward = 8,
    Refill = 9,
    Deposit = 15,
    Activate = 34,
    SendRequest = 35,
    ReceiveRequest = 36,
    SendLanterns = 37,
    SendLanternsRequest = 38,
};

// Where goods came from or went to, as the back office numbers it.
enum class MovementSource {
    Unknown = 0,  // wherever the player is just now
    GameLevels = 1,
    Quests = 2,
    ArtSelection = 3,
    RewardVideo = 4,
    LivePurchase = 5,
    ArtSelectionChange = 6,
    LiveGift = 7,
    Event = 10,
    ChapterReward = 11,
    VersionUpdate = 12,
    CompleteTutorial = 13,
    FirstGold = 14,
    ChallengeReward = 16,
};

// Why goods change hands. It changes nothing itself: reports are made of it.
struct MoveReason {
    ActionId action = ActionId::None;
    std::string product = {};  // as the back office numbers products: "1" is gold
    MovementSource source = MovementSource::Unknown;
    std::string package = {};  // the same for goods that came together
    int price = 0;             // in gold
    int amount = 0;            // of the product
};

// The one way in which coins, stars, lives, boosters and whatever else the player owns change hands.
class Purse : public Tracked {
public:
    using Amounts = FileMap<WhiteboardPredefinedId, int>;  // negative: the player gives them

    Purse(Whiteboard& whiteboard, std::function<void()> save)
        : m_whiteboard(whiteboard), m_save(std::move(save)) {}

    // Changes all of it, tells, and saves once. When the player has less than he should give: false, and nothing changes.
    bool move(const Amounts& amounts, const MoveReason& reason = {});
    Event<const Amounts&, const MoveReason&> OnMove;

    // For whoever writes the file: true while more belongs into it. At the end of that it is asked for again.
    [[nodiscard]] bool postponeSave() {
        m_saveWanted |= m_open > 0;
        return m_open > 0;
    }

private:
    friend class OneSave;
    void close();

    Whiteboard& m_whiteboard;
    std::function<void()> m_save;
    int m_open = 0;  // of OneSave
    bool m_saveWanted = false;
};

// While one lives, every save waits, whoever asks for it; the outermost one saves at its end. So a cut leaves the state
// before or after everything that happened meanwhile.
class [[nodiscard]] OneSave {
public:
    explicit OneSave(Purse& purse) : m_purse(purse) { ++purse.m_open; }
    ~OneSave() {
        if (m_purse) m_purse->close();
    }
    OneSave(const OneSave&) = delete;
    OneSave& operator=(const OneSave&) = delete;

private:
    Ref<Purse> m_purse;
};
