/*
 * Reads a folder of balance sheets once, in the constructor, and reduces it to the few numbers
 * that a calculation of a player's income needs. Some sheets are converted first and then read as
 * records, others are read directly from the texts folder, and the starting coins come from the
 * content folder. Simple results are left in public fields. The tables that depend on a level,
 * chapter, attempt or day are kept, and the const methods look things up in them afterwards. Bad
 * input met on the way ends the construction with an exception, so there is no half-filled object.
 */
#include "Economy.h"

#include "OwnFolders.h"
#include "TableFile.h"
#include "challenges/ChallengesManager.h"
#include "content/BalanceSheets.h"
#include "data/RecordNumber.h"
#include "events/EventRow.h"
#include "events/EventTexts.h"
#include "gifts/LoyaltyManager.h"
#include "player/Good.h"
#include "tables/EventSheets.h"
#include "videos/WatchAdsManager.h"

#include <algorithm>

using enum WhiteboardPredefinedId;

namespace {

constexpr int peopleInList = 20;

std::string textIn(const Path& file) {
    const std::optional<std::string> text =
        file.extension() == ".tsv" ? readTableFile(file) : readTextFile(file);
    if (!text) throw DataError(file.string() + " is missing");
    return *text;
}

template <class Model>
Model modelIn(const Path& file) {
    return readRecord<Model>(textIn(file), file.string());
}

// Whatever isn't coins and doesn't last for a time counts as boosters, whichever kind it is. So
// 100 coins, 2 of one booster and 1 of another give 100 and 3. A new kind of reward would be
// counted as a booster too, unless its name begins with INFINI.
Goods goodsOf(const FileMap<WhiteboardPredefinedId, int>& rewards) {
    Goods goods;
    for (const auto& [what, amount] : rewards)
        if (what == COINS)
            goods.coins += amount;
        else if (!enumName(what).starts_with("INFINI"))
            goods.boosters += amount;
    return goods;
}

// The weights are passed on as they stand in the sheet. Nothing here makes them add up to 1.
std::vector<Economy::Draw> drawsOf(const std::vector<LoyaltyReward>& rewards) {
    std::vector<Economy::Draw> draws;
    for (const LoyaltyReward& reward : rewards) draws.push_back({goodsOf(reward.rewards), reward.initChanse});
    return draws;
}

// Takes the longest time, not the sum: boosters for 15 and for 30 minutes give 30. Without such
// boosters it is 0.
int minutesWithBoosters(const Chest& chest) {
    int longest = 0;
    for (const auto& [what, amount] : chest.rewards)
        if (enumName(what).starts_with("INFINITE_BOOSTER")) longest = std::max(longest, amount);
    return longest;
}

}  // namespace

Economy::Economy(const Path& balance) {
    const BalanceFiles sheets = convertBalance(balance);
    // The type of the record follows from the variable that is passed, so a sheet can't be read as
    // one type and stored as another.
    const auto sheet = [&]<class Model>(Model& model, const std::string& name) {
        model = recordFrom<Model>(sheets.at(name), name);
    };
    sheet(m_costs, "CostData.json");
    sheet(m_rewards, "BalanceRewardData.json");
    sheet(m_chapters, "DayRewardData.json");
    sheet(m_emitOrder, "LevelsEmitOrder.json");
    LoyaltyRewardData gifts;
    sheet(gifts, "LoyaltySystemBalanceData.json");
    dailyGifts = drawsOf(gifts.dailyRewards);
    weeklyGifts = drawsOf(gifts.weeklyRewards);
    std::vector<BankPrice> bank;
    sheet(bank, "BalanceBank.json");
    const auto pack = std::ranges::find(bank, "gold_9.99", &BankPrice::id);
    if (pack == bank.end()) throw DataError("the bank sells no gold_9.99");
    monthlyPack = pack->gold;

    ChallengesBallanceData tasks;
    sheet(tasks, "Challenges.json");
    int drawn = 0;
    // Tasks with a negative group are left out of both the sum and the number.
    for (const ChallengesBallanceData::Challenge& each : tasks.Challenges)
        if (each.group >= 0) {
            ++drawn;
            task += each.goldReward;
        }
    // Turns the sum into a mean, rounded down: rewards of 50, 50 and 75 give 58. Without any task
    // the divisor is 1 and the result stays 0.
    task /= std::max(drawn, 1);

    const Path texts = balance / "texts";
    // Collects the faults of the events and of the calendar. They are looked at once, after both
    // have been read, and the first one is reported.
    EventTexts::Faults faults;
    const EventsBallanceData events =
        EventTexts::balance(textIn(texts / "GameEvents.json"), "GameEvents.json", faults);
    const std::string calendar =
        EventCalendar::Parse(textIn(balance / "Balance - Calendar.tsv")).at(EventCalendar::eventsFile).dump();
    m_calendar = EventTexts::schedule(calendar, EventCalendar::eventsFile, faults);
    if (!faults.empty()) throw DataError(faults.front());
    m_gates = modelIn<GameEventsBallanceData>(texts / "GameEventsBallanceData.json");
    tasksADay = events.challengesData.DailyChallengesLimit;
    const auto& arena = events.tournamentEventsData.tournamentEventsData.at(EventType::LEGENDARY_ARENA);
    // Places count from 1, so the coins for place 1 are at index 0. Boosters in these chests are
    // dropped.
    for (int place = 1; place <= peopleInList; ++place)
        arenaPlaces.push_back(goodsOf(arena.getTournamentRewardChest(place, 0).rewards).coins);
    for (const Chest& chest : events.Chests.at(EventType::VESPER_CAVERN))
        cavern.push_back({chest.requiredValue, goodsOf(chest.rewards)});
    for (const EventsBallanceData::BoosterPack& each : events.boosterPacksData.BoosterPacks)
        shopPacks.push_back({each.Cost, minutesWithBoosters(each.Boosters)});

    const auto ads = modelIn<WatchAdRewards>(texts / "Quest/QuestData/json/WatchAdRewards.json");
    // Gives the mean reward times the number of videos: rewards of 10, 20 and 30 with a maximum of
    // 5 make 300, and a third of that is 100. Dividing last loses less to rounding.
    for (const int coins : ads.Reward) videos += coins * ads.CoinMax;
    videos /= std::max(static_cast<int>(ads.Reward.size()), 1);
    start = modelIn<BallanceData>(contentFolder() / "resources/StartGameParameters.json")
                .ballanceValues.at("Gold");

    using Gates = FileMap<std::string, int>;
    // Sets the whole struct, so the level for boosters has to be filled in afterwards or it would
    // go back to 0. Gifts and tasks use constants of the game's code, so a changed sheet doesn't
    // move them.
    opens = {.gifts = LoyaltyManager::START_LEVEL,
        .videos = modelIn<Gates>(texts / "WatchAdLevel.json").at("WatchAD Coins"),
        .shopPacks = modelIn<Gates>(texts / "BoosterLevelData.json").at("Boosters packs"),
        .tasks = ChallengesManager::unlockLevel};
    opens.boosters = modelIn<BallanceData>(texts / "AmountsByLevel.json")
                         .levelBallanceData.at(std::string(BalanceNames::PICKAXE))
                         .level;
}

// A hard level's reward is under the key after the normal one. Pieces that are left are paid from
// the same table, with their type as the key, and each one counts, also when a type occurs twice.
// A key that isn't in the table pays nothing.
Goods Economy::won(bool hard, const std::vector<EPieceType>& powerUpsLeft) const {
    const auto coinsFor = [this](int key) {
        const auto found = m_rewards.rewardValues.find(key);
        return found == m_rewards.rewardValues.end() ? 0 : found->second;
    };
    Goods goods{.coins = coinsFor(RewardData::WIN_COINS_REWARD + (hard ? 1 : 0))};
    for (const EPieceType piece : powerUpsLeft) goods.coins += coinsFor(static_cast<int>(piece));
    return goods;
}

// The tens give the area and the last digit the day, so 34 is day 4 of area 3. A chapter that
// isn't in the table gives nothing instead of failing.
Goods Economy::chapter(int chapter) const {
    const auto area = m_chapters.questArea.find(chapter / 10);
    if (area == m_chapters.questArea.end()) return {};
    const auto day = area->second.find(chapter % 10);
    if (day == area->second.end()) return {};
    Goods goods{.coins = day->second.gold};
    // A good for which the day has no number is passed over.
    for (const Good& good : allGoods())
        if (const int* amount = numberNamed(day->second, good.chapter)) goods.boosters += *amount;
    return goods;
}

bool Economy::helps(int level, int attempt) const {
    constexpr int easier = 2;
    const LevelsEmitOrder::Row* found = nullptr;
    // The last row that fits wins, so the rows must be in rising order of their first level. With
    // rows from 1, 20 and 50, level 30 uses the one from 20.
    for (const LevelsEmitOrder::Row& row : m_emitOrder.emitOrder)
        if (row.fromLevel <= level) found = &row;
    if (!found || found->emitNumber.empty()) return false;
    // Attempts count from 1, and 0 must not be passed, since 1 is taken off for the index. After
    // the end of the list its last entry goes on: with three entries, attempt 5 uses the third.
    return found->emitNumber[std::min(found->emitNumber.size(), static_cast<std::size_t>(attempt)) - 1] ==
           easier;
}

EventType Economy::eveningOf(int day, int level) const {
    using namespace std::chrono;
    // Day 0 is this evening itself, and day 8 is the Tuesday of the week after. The hour is in
    // UTC. As seconds in an int, the time has room for roughly 4000 further days.
    constexpr sys_seconds first = sys_days(2026y / December / 28) + 19h;
    const auto evening = static_cast<int>((first + days(day)).time_since_epoch().count());
    // Gives the times of an event, or null if it can't have a turn: the player's level is too low,
    // or the calendar has no times for it. An event without an entry among the gates is open at
    // every level.
    const auto runsOf = [&](const EventRow& row) -> const EventsScheduleData::List* {
        const auto gate = m_gates.EventsFromLevel.find(row.type);
        const auto runs = m_calendar.Times.find(row.type);
        const bool open = gate == m_gates.EventsFromLevel.end() || level >= gate->second;
        return open && runs != m_calendar.Times.end() ? &runs->second : nullptr;
    };
    const EventRow* const turn = EventsScheduleData::turnAt(evening, runsOf);
    return turn ? turn->type : EventType::UNDEFINED;
}
