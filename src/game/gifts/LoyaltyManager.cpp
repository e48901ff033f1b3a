#include "gifts/LoyaltyManager.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "player/MonotonicTimer.h"
#include "player/Reasons.h"
#include "player/ids/ShopIds.h"
#include "popups/PopupID.h"

#include <random>

using enum WhiteboardPredefinedId;

namespace {

constexpr const char* giftDate = "LOYALTY_GIFT_DATE";  // the date of the last gift, by the player's calendar
constexpr const char* giftTime = "LOYALTY_GIFT_TIME";  // when the last gift was taken

std::string numbered(WhiteboardPredefinedId key, int number) { return keyOf(key) + std::to_string(number); }

const LoyaltyReward* byId(const std::vector<LoyaltyReward>& rewards, int id) {
    const auto found = std::ranges::find(rewards, id, &LoyaltyReward::id);
    return found == rewards.end() ? nullptr : &*found;
}

}  // namespace

LoyaltyManager::LoyaltyManager(Heart& game)
    : m_game(game),
      m_resetTime(game.whiteboard.GetData(LOYALTY_RESET_TIME)),
      m_day(game.whiteboard.GetData(LOYALTY_DAYS_COUNTER)),
      m_daysInRow(game.whiteboard.GetData(LOYALTY_DAYS_COUNTER_IN_ROW_BACKOFFICE)),
      m_daily(game.whiteboard.GetData(LOYALTY_DAILY_REWARD_INDEX)),
      m_weekly(game.whiteboard.GetData(LOYALTY_WEEKLY_REWARD_INDEX)),
      m_giftDate(game.whiteboard.GetData(std::string(giftDate))),
      m_giftTime(game.whiteboard.GetData(std::string(giftTime))) {
    game.popups.AddApplicant(*this, PopupID::LoyaltyPopup, [this] { OpenLoyaltyPopup(); });
    const WhiteboardEntry level = game.whiteboard.GetData(CURRENT_LEVEL);
    if (level->Value() >= START_LEVEL) {
        init();
        return;
    }
    m_waitsForLevel = level->OnValueChange.connect(
        *this, [this](WhiteboardData& changed, const WhiteBoardEventArgs& change) {
            if (change.newValue < START_LEVEL) return;
            changed.OnValueChange.disconnect(m_waitsForLevel);
            init();
        });
}

void LoyaltyManager::init() {
    const auto balance = balanceFrom<LoyaltyRewardData>(
        m_game.assetManager.GetDynamicTextAsset("Assets/Bundles/LoyaltySystemBalanceData.json"));
    m_LoyaltyRewardData = balance.value_or(LoyaltyRewardData());
    checkReward();
    m_game.clock.OnNewDate.connect(this, &LoyaltyManager::checkReward);
    lookHalfADayLater();
}

// ---- Days ---------------------------------------------------------------------------------------

void LoyaltyManager::noteGift(int date, int reset) {
    m_resetTime->SetValue(reset);
    m_giftDate->SetValue(date);
    m_giftTime->SetValue(m_game.clock.getTotalSecondsNow());
}

// A new calendar day brings a new gift. After a change of his time zone the player also has to wait for
// half a day since the last gift, and no date brings two gifts: otherwise he could take the gifts of a
// week in one evening.
bool LoyaltyManager::isTodayRewardRecieved() {
    const MonotonicTimer& clock = m_game.clock;
    // The time for the next gift is too far away: the clock ran ahead at the last gift. So today brings none.
    if (clock.isTooFar(m_resetTime->Value(), 2)) {
        noteGift(clock.today(), clock.midnight(2));
        return true;
    }
    if (clock.isMidnightHere(m_resetTime->Value())) return m_resetTime->Value() > clock.midnight();
    return clock.today() <= m_giftDate->Value() || clock.getTotalSecondsNow() < halfDayLater();
}

int LoyaltyManager::halfDayLater() const {
    return withinValue(std::int64_t{m_giftTime->Value()} + MonotonicTimer::halfDay);
}

// A new date brings a new gift. Only who has come from another time zone may have to wait longer for it.
void LoyaltyManager::lookHalfADayLater() {
    m_game.clock.RemoveCallback(std::exchange(m_nextCheckRewardCallback, MonotonicTimer::UNDEFINED_ID));
    if (const int next = halfDayLater(); next > m_game.clock.getTotalSecondsNow())
        m_nextCheckRewardCallback =
            m_game.clock.AddCallback(*this, std::int64_t{next} * 1000, [this] { checkReward(); });
}

// ---- What a day brings --------------------------------------------------------------------------

// Finds out which gift the player gets today. An open popup still shows the gift of the day on which it was
// opened, so nothing changes before it is closed.
void LoyaltyManager::checkReward() {
    if (m_loyaltyPopup.isOpen()) return;
    m_currentReward.reset();  // it may have been meant for a date that was wrong
    const bool missed = m_resetTime->Value() < m_game.clock.getTotalSecondsNow() &&
                        m_game.clock.today() > m_giftDate->Value() + 1;  // missed by the local date, too
    if (missed) {
        m_day->SetValue(0);
        m_daily->SetValue(-1);
        m_weekly->SetValue(-1);
        m_daysInRow->SetValue(0);
        reward();
    } else if (!isTodayRewardRecieved()) {
        reward();
    }
}

LoyaltyManager::Draw LoyaltyManager::draw(bool weekly) {
    if (weekly)
        return {m_LoyaltyRewardData.weeklyRewards, m_weekly, LOYALTY_WEEKLY_REWARD_NONE_RECIEVE_COUNTER};
    return {m_LoyaltyRewardData.dailyRewards, m_daily, LOYALTY_DAILY_REWARD_NONE_RECIEVE_COUNTER};
}

const std::vector<LoyaltyReward>& LoyaltyManager::mayBring(int day) const {
    return day < MAX_DAY - 1 ? m_LoyaltyRewardData.dailyRewards : m_LoyaltyRewardData.weeklyRewards;
}

void LoyaltyManager::reward() {
    const bool weekly = m_day->Value() >= MAX_DAY - 1;
    const Draw from = draw(weekly);
    draw(!weekly).drawn->SetValue(-1);
    const LoyaltyReward* found = byId(from.rewards, from.drawn->Value());
    if (!found && !from.rewards.empty()) {  // nothing drawn yet, or a gift that the balance no longer has
        from.drawn->SetValue(getRandomIndex(from));
        found = byId(from.rewards, from.drawn->Value());
    }
    m_currentReward = found ? std::optional(*found) : std::nullopt;
    m_game.SaveWhiteboardData();
    if (found) SetAutoOpenPopupID(PopupID::LoyaltyPopup);
}

// The longer a gift has not come, the likelier it is drawn.
int LoyaltyManager::getRandomIndex(const Draw& from) const {
    std::vector<float> weights;
    for (const LoyaltyReward& each : from.rewards) {
        const int missed = m_game.whiteboard.valueOf(numbered(from.counter, each.id));
        weights.push_back(each.initChanse + each.increaseChance * static_cast<float>(missed));
    }
    float sum = 0;
    for (const float weight : weights) sum += weight;
    std::minstd_rand random(static_cast<unsigned>(m_game.clock.getTotalSecondsNow()));
    float left = static_cast<float>(random() % 100) / 100 * sum;
    for (std::size_t i = 0; i < weights.size(); ++i)
        if ((left -= weights[i]) < 0) return from.rewards[i].id;
    return from.rewards.front().id;
}

std::vector<LoyaltyReward> LoyaltyManager::getPreviousRewards() const {
    std::vector<LoyaltyReward> previous;
    for (int day = 0; day < m_day->Value(); ++day) {
        const int id = m_game.whiteboard.valueOf(numbered(LOYALTY_REWARD_DAY, day));
        const LoyaltyReward* found = byId(m_LoyaltyRewardData.dailyRewards, id);
        previous.push_back(found ? *found : LoyaltyReward());
    }
    return previous;
}

// ---- Taking the gift ----------------------------------------------------------------------------

void LoyaltyManager::AddReward(const LoyaltyReward& reward) {
    const OneSave together(m_game.purse);
    m_game.purse.move(reward.rewards, {Reasons::dailyGift});
    if (m_daily->Value() >= 0)
        m_game.whiteboard.SetKeyValue(numbered(LOYALTY_REWARD_DAY, m_day->Value()), m_daily->Value());
    for (const bool weekly : {false, true}) {
        const Draw from = draw(weekly);
        const int taken = from.drawn->Value();
        if (taken < 0) continue;
        for (const LoyaltyReward& each : from.rewards) {
            const WhiteboardEntry missed = m_game.whiteboard.GetData(numbered(from.counter, each.id));
            missed->SetValue(each.id == taken ? 0 : missed->Value() + 1);
        }
        from.drawn->SetValue(-1);
    }
    m_day->SetValue((m_day->Value() + 1) % MAX_DAY);
    m_daysInRow->add(1);
    OnRewarded(reward, m_daysInRow->Value());
    noteGift(m_shownDate, m_shownReset);
    m_currentReward.reset();
    lookHalfADayLater();
    m_game.SaveWhiteboardData();
}

void LoyaltyManager::OpenLoyaltyPopup() {
    if (!m_currentReward) return;
    auto* popup = m_loyaltyPopup.make<LoyaltyPopup>(
        {{LoyaltyPopup::Action::Close, [this] { checkReward(); }}}, m_game.assetManager);
    m_shownDate = m_game.clock.today();
    m_shownReset = m_game.clock.midnight(2);
    if (popup) popup->Show(*m_currentReward, m_day->Value(), *this, getPreviousRewards());
}
