#pragma once

#include "Feature.h"
#include "platform/RewardedVideos.h"
#include "time/Tweens.h"
#include "ui/OwnedPopup.h"

struct WatchAdRewards {
    std::vector<std::string> Placement;
    std::vector<int> Reward;                                   // coins; chance decides which
    int StopAdsPayingUser = 0;                                 // minutes
    int CoinMax = 0, CoinEach = 0, LiveMax = 0, LiveEach = 0;  // so many videos in so many hours
    RECORD(WatchAdRewards, Placement, Reward, StopAdsPayingUser, CoinMax, CoinEach, LiveMax, LiveEach)
};

enum class AdSource { Undefined, QuestsWindow, NoMoreLivesWindow, ClubLivesTab, ClubMessageTab };

// Videos that a player may watch for coins or a life: a few within some hours, and none for a while
// after a purchase.
//
// Coins are written down in the moment in which they are earned. The player takes them from a
// popup; who never gets there has them at the next start.
class WatchAdsManager : public Feature {
public:
    explicit WatchAdsManager(Heart& game);
    ~WatchAdsManager() override;
    void begin() override;

    [[nodiscard]] bool IsQuestWatchAdCountExist() const { return canWatch(coins); }
    [[nodiscard]] bool hasAllForCoins() const;  // none of them was watched since they came back
    [[nodiscard]] bool IsQuestWatchAdLivesExist() const { return canWatch(lives); }
    void PlayAdRewardCoins();
    void PlayAdRewardLife(std::function<void()> earned);  // which gives it

    // For the statistics: where one is offered, or begun (true); and it was watched to its end.
    Event<AdSource, bool> OnWatch;
    Event<> OnWatched;

private:
    // So many videos are left; the first one that is watched starts the timer that fills them up again.
    struct Window {
        const char *left, *ends, *gate;
        int job;
        int WatchAdRewards::*most;
        int WatchAdRewards::*hours;
    };
    static const Window coins, lives;

    void open();  // what the player's level allows
    void fillLater(const Window& window);
    void setTimer(int job, const char* ends, int seconds, std::function<void()> then);
    void OnPurchaseComplete();

    [[nodiscard]] RewardedVideos& videos() const;
    [[nodiscard]] bool canWatch(const Window& window) const;
    void play(const Window& window, std::function<void()> earned);
    void heard(RewardedVideos::Event event);
    void videoClosed();

    void OpenReward();
    void claim(bool another);

    Heart& m_game;
    WatchAdRewards m_rewards;
    FileMap<std::string, int> m_gates;
    std::function<void()> m_earned;  // what the video that plays will bring
    TweenId m_safeguard = noTween;   // until it opens
    OwnedPopup m_adRewardPopup;
};
