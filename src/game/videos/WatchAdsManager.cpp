/*
 * Offers rewarded videos in two windows, coins and lives, each with a stock that a timer refills.
 * Playing takes one from the stock, and the events of the video then lead through `heard` to the
 * reward and the closing. Coins are first noted in the whiteboard and reach the purse when the
 * player claims them, or at the next `begin`. A purchase empties both windows for a time. Timers
 * keep their ends in the whiteboard and so last from run to run.
 */
#include "videos/WatchAdsManager.h"

#include "Engine.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "platform/AudioManager.h"
#include "platform/DeviceServices.h"
#include "player/MonotonicTimer.h"
#include "player/QuestTimeController.h"
#include "player/Reasons.h"
#include "popups/PopupID.h"
#include "purchases/PurchaseService.h"
#include "text/Text.h"
#include "ui/Text.h"
#include "widgets/Goods.h"

#include <random>

using enum WhiteboardPredefinedId;
using Jobs = QuestTimeController;

namespace {

// Seconds that a video has to report `opened` before `play` gives the reward without it.
constexpr Seconds opensWithin = 2;
constexpr const char* paidUntil = "WATCH_AD_PAYED_USER";
constexpr const char* filledOnce = "WATCH_AD_IDLE";
constexpr const char* toBeClaimed = "WATCH_AD_REWARD";  // number of coins that the player hasn't taken yet

}  // namespace

// The stock's key, the key of the refill's end, the gate's name in the level file, the timer's
// job, and the balance fields for the full stock and the hours until a refill.
const WatchAdsManager::Window WatchAdsManager::coins{"WATCH_AD_COUNT", "WATCH_AD_TIME", "WatchAD Coins",
    Jobs::WatchID, &WatchAdRewards::CoinMax, &WatchAdRewards::CoinEach};
const WatchAdsManager::Window WatchAdsManager::lives{"WATCH_AD_LIFE_COUNT", "WATCH_AD_LIFE", "WatchAD Life",
    Jobs::LifeWatchID, &WatchAdRewards::LiveMax, &WatchAdRewards::LiveEach};

WatchAdsManager::WatchAdsManager(Heart& game) : m_game(game) {
    m_rewards = balanceFrom<WatchAdRewards>(
        game.assetManager.GetDynamicTextAsset("Assets/Bundles/Quest/QuestData/json/WatchAdRewards.json"))
                    .value_or(WatchAdRewards());
    // A window without a gate in this file never opens, so without the file there are no videos at
    // all.
    m_gates = balanceFrom<FileMap<std::string, int>>(
        game.assetManager.GetDynamicTextAsset("Assets/Bundles/WatchAdLevel.json"))
                  .value_or(FileMap<std::string, int>());
    game.popups.AddApplicant(*this, PopupID::WatchAdReward, [this] { OpenReward(); });
    // A new level may reach a gate, so the windows are looked at again each time.
    game.whiteboard.GetData(CURRENT_LEVEL)
        ->OnValueChange.connect(*this, [this](WhiteboardData&, const WhiteBoardEventArgs&) { open(); });
    videos().OnEvent.connect(this, &WatchAdsManager::heard);
}
WatchAdsManager::~WatchAdsManager() = default;

void WatchAdsManager::begin() {
    m_game.feature<PurchaseService>()->Purchased.connect(
        *this, [this](const BankPrice&) { OnPurchaseComplete(); });
    // Coins earned in an earlier run but not claimed are paid out at once, without the popup.
    if (const int left = m_game.whiteboard.valueOf(toBeClaimed); left > 0) {
        const OneSave together(m_game.purse);
        m_game.whiteboard.RemoveData(toBeClaimed);
        m_game.purse.move({{COINS, left}}, {Reasons::videoWatched});
    }
    open();
}

// ---- How many there are -------------------------------------------------------------------------

void WatchAdsManager::open() {
    // While a purchase holds the videos back, only its timer is taken up again. At its end the key
    // is gone, and this method runs again and goes on to the windows. The balance gives this time
    // in minutes.
    if (m_game.whiteboard.valueOf(paidUntil) > 0)
        return setTimer(Jobs::PayedUserID, paidUntil, m_rewards.StopAdsPayingUser * 60, [this] { open(); });
    for (const Window* window : {&coins, &lives}) {
        const auto gate = m_gates.find(window->gate);
        // The gate's own level is enough: with a gate of 12, level 12 opens the window and 11
        // doesn't.
        if (gate != m_gates.end() && m_game.whiteboard.valueOf(CURRENT_LEVEL) >= gate->second)
            fillLater(*window);
    }
}

void WatchAdsManager::fillLater(const Window& window) {
    const int most = m_rewards.*window.most;
    // A full stock needs no timer. Otherwise the refill sets the stock to `most`, whatever is left
    // by then.
    if (m_game.whiteboard.valueOf(window.left) >= most) return;
    // The very first fill doesn't wait; later ones do, so 4 hours make 14400 seconds. Both windows
    // share this mark, so one that opens after the other's first fill waits its full time.
    const bool first = m_game.whiteboard.valueOf(filledOnce) == 0;
    setTimer(window.job, window.ends, first ? 0 : m_rewards.*window.hours * 3600, [this, &window, most] {
        m_game.whiteboard.SetKeyValue(window.left, most);
        m_game.whiteboard.GetData(filledOnce)->add(1);
    });
}

// Starts a timer that calls `then` at its end. The end is kept under the key `ends`, so that a timer of an
// earlier run goes on. If more time is left than `seconds`, the timer was begun by a clock that ran ahead,
// and starts anew.
void WatchAdsManager::setTimer(int job, const char* ends, int seconds, std::function<void()> then) {
    Jobs* jobs = Jobs::Instance(m_game.engine.scene);
    if (!jobs) return;
    if (const int due = m_game.whiteboard.valueOf(ends); due > 0)
        seconds = std::min(seconds, jobs->GetRemaninigTime(due));
    const int due = jobs->SetSingleTimerJob(job, seconds, [this, life = lifeToken(), ends, then](int) {
        // If the manager is gone, the stored end stays for the next one to take up.
        if (life.gone()) return;
        // Removed before `then`, which may start the same timer again and must not find the old
        // end.
        m_game.whiteboard.RemoveData(ends);
        then();
    });
    // `open` runs often and mostly meets a timer that is stored already, which needs no new save.
    if (m_game.whiteboard.valueOf(ends) == due) return;
    m_game.whiteboard.SetKeyValue(ends, due);
    m_game.SaveWhiteboardData();
}

void WatchAdsManager::OnPurchaseComplete() {
    Jobs* jobs = Jobs::Instance(m_game.engine.scene);
    if (!jobs) return;
    for (const Window* window : {&coins, &lives}) {
        jobs->RemoveSingleTimerJob(window->job);
        for (const char* key : {window->left, window->ends}) m_game.whiteboard.RemoveData(key);
    }
    // Without `filledOnce` the first fill after the pause comes at once. Without `paidUntil` a
    // further purchase starts the full time, where setTimer would otherwise go on with the rest of
    // the old one.
    for (const char* key : {filledOnce, paidUntil}) m_game.whiteboard.RemoveData(key);
    setTimer(Jobs::PayedUserID, paidUntil, m_rewards.StopAdsPayingUser * 60, [this] { open(); });
    OnFewer();
}

// ---- Watching -----------------------------------------------------------------------------------

RewardedVideos& WatchAdsManager::videos() const {
    return *m_game.engine.scene.shared<DeviceServices>().videos;
}

bool WatchAdsManager::canWatch(const Window& window) const {
    return m_game.whiteboard.valueOf(window.left) > 0 && videos().available();
}

bool WatchAdsManager::hasAllForCoins() const {
    return canWatch(coins) && m_game.whiteboard.valueOf(coins.left) >= m_rewards.CoinMax;
}

void WatchAdsManager::PlayAdRewardCoins() {
    if (m_rewards.Reward.empty()) return;
    std::minstd_rand chance(static_cast<unsigned>(m_game.clock.GetCurrentDateTime()));
    // The amount is drawn before the video starts and goes with the callback.
    play(coins, [this, earned = m_rewards.Reward[chance() % m_rewards.Reward.size()]] {
        m_game.whiteboard.GetData(toBeClaimed)->add(earned);
        // Saved at once, so that coins earned just before the program ends are still there for
        // `begin`.
        m_game.SaveWhiteboardData();
    });
}
void WatchAdsManager::PlayAdRewardLife(std::function<void()> earned) { play(lives, std::move(earned)); }

void WatchAdsManager::play(const Window& window, std::function<void()> earned) {
    // `m_earned` is set as long as a video is under way, so a second one can't start over it.
    if (!canWatch(window) || m_earned) return;
    m_earned = std::move(earned);
    m_game.popups.SetDarkPanelActive(true);  // no other popup opens by itself meanwhile
    // Taken at the start, so a video that is closed early is used up too.
    m_game.whiteboard.GetData(window.left)->add(-1);
    // The first video taken from a full stock starts the refill; further ones find its stored end
    // and don't put it off.
    fillLater(window);
    // Must be set before `show`, which may report `opened` before it returns, as LocalVideos does.
    // A `failed` without `opened` leaves it running, so the player gets the reward after two
    // seconds.
    m_safeguard = m_game.engine.tweens.call(
        opensWithin,
        [this] {
            m_game.engine.crashes.reportException(
                "A rewarded video didn't open, and its reward is given all the same");
            heard(RewardedVideos::Event::rewarded);
            heard(RewardedVideos::Event::closed);
        },
        this);
    videos().show();
}

void WatchAdsManager::heard(RewardedVideos::Event event) {
    using enum RewardedVideos::Event;
    logInfo("Rewarded video: {}", static_cast<int>(event));
    if (event == opened) {
        m_game.engine.tweens.cancel(std::exchange(m_safeguard, noTween));
        m_game.feature<AudioManager>()->MuteMusicGroup(true);
    }
    if (event == rewarded && m_earned) {
        // Emptied before the call, so that a second `rewarded` for the same video brings nothing.
        std::exchange(m_earned, nullptr)();
        OnWatched();
    }
    if (event == closed) videoClosed();
}

void WatchAdsManager::videoClosed() {
    // Drops a reward that wasn't earned and lets the next video start.
    m_earned = nullptr;
    m_game.feature<AudioManager>()->MuteMusicGroup(false);
    m_game.popups.SetDarkPanelActive(false);
    // Only asks for the popup. PopupsManager opens it in a later frame, once nothing else is open.
    if (m_game.whiteboard.valueOf(toBeClaimed) > 0) SetAutoOpenPopupID(PopupID::WatchAdReward);
    OnFewer();
}

// ---- What it brought ----------------------------------------------------------------------------

void WatchAdsManager::OpenReward() {
    const SceneObject* shown = m_adRewardPopup.ask(m_game.assetManager, "Assets/Bundles/popup/AdReward",
        {{"ButtonCollectReward", [this] { claim(false); }}, {"ButtonAnother", [this] { claim(true); }}});
    if (!shown) return;
    // Another video is offered only if one is left to watch.
    shown->need("ButtonAnother").setActive(IsQuestWatchAdCountExist());
    shown->need<Text>("TextAmount").setText(std::to_string(m_game.whiteboard.valueOf(toBeClaimed)));
}

void WatchAdsManager::claim(bool another) {
    // Read before the key is removed below, as the purse and the flying coins both need the
    // amount.
    const Purse::Amounts earned{{COINS, m_game.whiteboard.valueOf(toBeClaimed)}};
    {
        // Clearing the debt and paying it belong in one save, or coins could be lost or paid twice
        // if the program ended in between.
        const OneSave together(m_game.purse);
        m_game.whiteboard.RemoveData(toBeClaimed);
        m_game.purse.move(earned, {Reasons::videoWatched});
    }
    Goods::fly(m_game.assetManager, earned);
    // The next video waits half a second, which gives the coins time to fly.
    if (another)
        m_game.engine.tweens.call(
            0.5, [this] { PlayAdRewardCoins(); }, this);
}
