#include "reports/LevelReports.h"

#include "Board.h"
#include "Engine.h"
#include "LevelKind.h"
#include "LevelMoments.h"
#include "clubs/Clubs.h"
#include "data/Digest.h"
#include "events/GameEventsManager.h"
#include "level/Level.h"
#include "level/LevelDifficultyPrediction.h"
#include "level/LevelManager.h"
#include "reports/BOClient.h"
#include "reports/Standings.h"
#include "time/Worker.h"

using enum WhiteboardPredefinedId;

namespace {

// Power-ups by their family: what it is called, and its place among the counters. The last one is for all others.
struct Family {
    std::string_view name;
    std::vector<EPieceType> pieces;
    std::vector<std::string_view> products;
};
const std::vector<Family>& families() {
    using enum EPieceType;
    static const std::vector<Family> all = {{"SmallBomb", {DIAMOND_5}, {"47"}},
        {"Rocket", {LINE_1_ROCKET_HORZ, LINE_1_ROCKET_VERT, LINE_1_ROCKET_EITHER}, {"46"}},
        {"Rocket3", {LINE_3_ROCKET_HORZ, LINE_3_ROCKET_VERT, LINE_3_ROCKET_EITHER}, {"50"}},
        {"BigBomb", {DIAMOND_9}, {}}, {"Chibi", {RECHARGEABLE}, {"5", "49"}}, {"Pickaxe", {}, {"7"}},
        {"LegendaryShovel", {}, {"53"}}, {"TwoSmallBombs", {}, {"4", "48"}},
        {"ChibiRocket3", {}, {"6", "51"}}};
    return all;
}

template <class T>
std::size_t familyOf(std::vector<T> Family::*members, const T& member) {
    const auto found = std::ranges::find_if(
        families(), [&](const Family& each) { return std::ranges::count(each.*members, member) > 0; });
    return static_cast<std::size_t>(found - families().begin());
}
std::string_view nameOf(std::size_t family) {
    return family < families().size() ? families()[family].name : "Unknown";
}

constexpr std::string_view actionNames[] = {
    "Prelevel", "LevelPreset", "OutOfMoves", "Chest", "Created", "Activated"};

constexpr std::pair<EPieceType, const char*> colours[] = {{EPieceType::BALL_RED, "red"},
    {EPieceType::BALL_BLUE, "blue"}, {EPieceType::BALL_GREEN, "green"}, {EPieceType::BALL_YELLOW, "yellow"},
    {EPieceType::BALL_PURPLE, "purple"}, {EPieceType::BALL_ORANGE, "orange"}};

// What can be chosen before a level, or used in it: its number there, its stock, and whether the player has it already.
struct Stock {
    BOField amountField, idField;
    const char* product;
    WhiteboardPredefinedId amount, enabled;
};
constexpr Stock stock[] = {
    {BOField::resource_amount_4, BOField::resource4_id, "4", PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT,
        PREGAME_BOOSTER_TWO_SMALL_BOMBS_ENABLED},
    {BOField::resource_amount_5, BOField::resource5_id, "5", PREGAME_BOOSTER_CHARGED_CHIBI_COUNT,
        PREGAME_BOOSTER_CHARGED_CHIBI_ENABLED},
    {BOField::resource_amount_6, BOField::resource6_id, "6", PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT,
        PREGAME_BOOSTER_CHIBI_WITH_ROCKET_ENABLED},
    {BOField::resource_amount_7, BOField::resource7_id, "7", PICKAXE_COUNT, PICKAXE_ENABLED}};

struct GoalFields {
    BOField name, amount;
};
constexpr GoalFields goalFields[] = {{BOField::attribute_name2, BOField::attribute_value2},
    {BOField::attribute_name3, BOField::attribute_value3},
    {BOField::attribute_name4, BOField::attribute_value4}};

}  // namespace

LevelReports::LevelReports(BOReports& reports, Program& program)
    : ReportFamily(reports), m_program(program), m_file(program.engine.writable / "levelFinish.data") {
    try {
        if (const std::optional<std::string> text = readTextFile(m_file))
            m_leftover = BOBaseEvent::FromJson(BOKind::BOProgressFinishLevel, *text);
    } catch (const DataError&) {
        removeAll(m_file);
    }
}

void LevelReports::begin(Heart& game) {
    game.levels.OnRead.connect(this, &LevelReports::take);
    LevelMoments& moments = game.levelMoments;
    moments.popupOpened.connect(*this, [this](LevelPopup popup, SceneObject&) {
        if (popup != LevelPopup::beforeLevel) return;
        m_whereFrom = this->game().Mode() == GameMode::Core ? LevelReason::Retry : LevelReason::User;
        ReportProgressStartForLevel(LevelReason::Intro);
    });
    moments.read.connect(*this, [this](Level&, const PlayedLevel& level) { m_whereFrom = level.reason; });
    moments.started.connect(*this, [this](const PlayedLevel&) { ReportProgressStartForLevel(m_whereFrom); });
    moments.wonAndSaved.connect(*this, [this] { ReportProgressFinishForLevel(FinishReason::Success); });
    moments.lost.connect(
        *this, [this](const PlayedLevel&) { ReportProgressFinishForLevel(FinishReason::Failure); });
    moments.left.connect(
        *this, [this](const PlayedLevel&) { ReportProgressFinishForLevel(FinishReason::Abort); });
    moments.goesOn.connect(*this, [this](const std::vector<EPieceType>& boosters) {
        for (const EPieceType each : boosters)
            AddBooster(nameOf(familyOf(&Family::pieces, each)), BoosterAction::OutOfMoves);
        ReportProgressFinishForLevel(FinishReason::Failure, true);
    });

    moments.boostersChosen.connect(this, &LevelReports::ReportPrelevelBoosters);
    moments.boosterUsed.connect(this, &LevelReports::ReportBoosterActivation);
    moments.powerUpMade.connect(*this, [this](EPieceType type) { countPowerUp(type, true); });
    moments.powerUpWentOff.connect(*this, [this](EPieceType type) { countPowerUp(type, false); });
    moments.powerUpsOfTurn.connect(this, &LevelReports::ReportBoostersExplosion);
    moments.pearlsJoined.connect(*this, [this] { ++m_doubleChibiExplosionsCounter; });
    moments.productEarned.connect(*this, [this](std::string_view product, int count) {
        ReportProductMovementForLevel(
            {.action = ActionId::Receive, .product = std::string(product), .amount = count});
    });
    moments.pieceGone.connect(*this, [this](Piece& piece, Piece*) {
        const auto* colour =
            std::ranges::find(colours, piece.m_type, &std::pair<EPieceType, const char*>::first);
        if (colour != std::end(colours)) ++m_collected[colour->second];
    });
}

void LevelReports::take(const ReadLevel& read) {
    const Level& level = read.level;
    m_level = {.id = read.id,
        .type = read.type,
        .name = read.name,
        .turnsMax = level.turnsMax,
        .timeMax = level.timeMax};
    const auto* prediction = game().feature<LevelDifficultyPrediction>();
    m_level.division = prediction && prediction->GetDifficultyForRegularLevel(read.id) !=
                                         LevelDifficultyPrediction::Difficulty::NoPrediction;
    std::vector<Goal> goals = level.goals.value_or(std::vector<Goal>());
    std::ranges::stable_sort(goals, std::ranges::greater(), &Goal::count);
    for (const Goal& goal : goals) m_level.goals.emplace_back(enumName(goal.type), goal.count);
    for (const auto& column : level.slots.value_or(CellGrid()))
        for (const std::optional<Cell>& cell : column)
            if (cell && isWithin(cell->type, EPieceType::DIAMOND_5, EPieceType::RECHARGEABLE))
                m_level.powerUps.push_back(cell->type);
    m_level.chibis = static_cast<int>(std::ranges::count(m_level.powerUps, EPieceType::RECHARGEABLE));
}

// ---- It begins ---------------------------------------------------------------------------------------------------

const std::string& LevelReports::attemptUID(int attempt) {
    if (std::exchange(m_lastLevelAttemptUIDIdx, attempt) != attempt)
        m_lastLevelAttemptUID = Guid::random().text();
    return m_lastLevelAttemptUID;
}

int LevelReports::replays() const {
    const auto counters = kindOf(m_level.type).replays;
    return counters.empty() ? 0 : game().whiteboard.valueOf(counters.front());
}

BOReports::Values LevelReports::armedBoosters() const {
    BOReports::Values all;
    for (const Stock& each : stock) {
        const Whiteboard& values = game().whiteboard;
        all.push_back({each.idField, each.product});
        all.push_back(
            {each.amountField, values.valueOf(each.enabled) != 0 ? values.valueOf(each.amount) : 0});
    }
    return all;
}

void LevelReports::ReportProgressStartForLevel(LevelReason reason) {
    const Whiteboard& values = game().whiteboard;
    const int next = reason == LevelReason::Intro ? 1 : 0;  // the attempt hasn't been counted yet
    const int attempt = values.valueOf(GAME_ATTEMPT) + next;
    const bool legendary = m_level.type == CoreGameType::Legendary;
    const auto* level = game().feature<LevelManager>();
    m_reports.m_lastLevelName = m_level.name;
    m_reports.IsLegendary = legendary;

    BOBaseEvent start(BOKind::BOProgressStartLevel);
    start.set({{category_id, "1"}, {category_type, "Regular level"},
        {sub_category_id,
            legendary ? "1" : std::to_string(game().levels.getCurrentLevelDifficulty(m_level.id) + 1)},
        {is_time_depended, m_level.turnsMax == 0 ? 1 : 0},
        {keyid, BOReports::LevelKeyId(m_level.name, legendary)}, {keyname, std::to_string(m_level.id)},
        {attempt_id, replays() + next}, {order_id, attempt},
        {difficulty_level,
            level && level->board() ? static_cast<int>(level->board()->emitter().GetDifficulty()) : 1},
        {division, m_level.division}, {progress_type, next ? "2" : "3"},
        {attribute_name1, m_level.turnsMax == 0 ? "Time" : "Moves"},
        {attribute_value1, m_level.turnsMax == 0 ? m_level.timeMax : m_level.turnsMax},
        {attribute_name5, "Way of start"}, {attribute_value5, static_cast<int>(m_whereFrom)},
        {attribute_name6, attemptUID(attempt)}, {attribute_name7, "CHIBI"},
        {attribute_value7, m_level.chibis},
        {level_version, m_reports.levelVersion().is_null() ? Json("-1") : m_reports.levelVersion()},
        {complex_attribute_02, m_reports.getCurrentEventsList()},
        {event_attribute11_value, legendary ? 1 : 0}});
    start.set(armedBoosters());
    for (std::size_t i = 0; i < std::size(goalFields); ++i) {
        const bool there = i < m_level.goals.size();
        start.set(goalFields[i].name, there ? m_level.goals[i].first : "");
        start.set(goalFields[i].amount, there ? m_level.goals[i].second : 0);
    }
    const BOReports::Values gathered = seashells(false);
    start.set(gathered);
    if (!gathered.empty()) start.set(rank_among_clan, values.valueOf(SEASHELL_EVENT_LEADERBOARD_PLACE));
    if (legendary) start.set(secondary_level, values.valueOf(CURRENT_LEVEL_LEGENDARY_ARENA));
    for (const EPieceType each : m_level.powerUps)
        AddBooster(nameOf(familyOf(&Family::pieces, each)), BoosterAction::LevelPreset);

    if (!next) SaveInGameLevelState(start);
    OnStart(reason);
    m_reports.report(std::move(start), {});
    m_explosionsCounter = {};
    m_explosionsCounterMax = m_doubleChibiExplosionsCounter = 0;
    m_boostersGenerated = m_boostersExploded = {};
    m_collected.clear();
}

// ---- It ends -----------------------------------------------------------------------------------------------------

void LevelReports::SaveInGameLevelState(const BOBaseEvent& start) {
    BOBaseEvent& finish = m_pending.emplace(BOKind::BOProgressFinishLevel);
    for (const BOField each : {category_id, category_type, sub_category_id, is_time_depended, keyid, keyname,
             attempt_id, order_id, difficulty_level, division, attribute_name1, attribute_name2,
             attribute_name3, attribute_name4, attribute_name6, attribute_value1, attribute_value2,
             attribute_value3, attribute_value4, attribute_value5, resource4_id, resource5_id, resource6_id,
             resource7_id, resource_amount_4, resource_amount_5, resource_amount_6, resource_amount_7,
             level_version, complex_attribute_02, secondary_level})
        finish.set(each, start[each]);
    finish.set({{attribute_name7, "4"}, {attribute_name8, "5"}, {attribute_name9, "6"},
        {attribute_name10, "7"}, {event_attribute11_value, game().whiteboard.valueOf(COINS)}});
    keepPending();
}

void LevelReports::keepPending() {
    if (!m_reports.client().hasServer()) return;
    m_program.engine.worker->start([file = m_file, text = m_pending ? m_pending->ToJson() : ""] {
        text.empty() ? removeAll(file) : replaceFile(file, bytesOf(text), Flush::bySystem);
    });
}

// Coins that come in a level are no saving: what is told at its end is what was spent.
void LevelReports::OnBoughtGoldInCoreGame(int gold) {
    if (!m_pending) return;
    m_pending->set(event_attribute11_value, m_pending->number(event_attribute11_value) + gold);
    keepPending();
}

void LevelReports::reportLeftover() {
    if (!m_leftover) return;
    BOBaseEvent finish = *std::exchange(m_leftover, std::nullopt);
    const int spent = finish.number(event_attribute11_value) - game().whiteboard.valueOf(COINS);
    finish.set({{state, static_cast<int>(FinishReason::Abort)}, {progress_type, "4"},
        {event_attribute11_value, spent}, {event_complex_map3, Json::object()}});
    m_reports.report(finish, {});
    summarise(finish);
    keepPending();
}

void LevelReports::leave() {
    if (m_pending) ReportProgressFinishForLevel(FinishReason::Abort);
}

void LevelReports::ReportProgressFinishForLevel(FinishReason reason, bool extraMoves) {
    if (!extraMoves) OnFinish(reason);
    if (!m_pending) return;
    BOBaseEvent finish = *m_pending;
    if (!extraMoves) {
        m_pending.reset();
        keepPending();
    }
    Json tiles = Json::object(), tallies = Json::array();
    for (const auto& [colour, count] : m_collected) tiles[colour] = count;
    for (const Tally& each : m_boosters)
        tallies.push_back(
            {{"attribute_id", each.type}, {"attribute_name", each.action}, {"attribute_value", each.count}});
    const auto used = [this](const char* product) {
        const auto found = m_levelBoosters.find(product);
        return found == m_levelBoosters.end() ? 0 : found->second;
    };
    finish.set({{state, static_cast<int>(reason)}, {progress_type, extraMoves ? "7" : "4"},
        {event_complex_map3, tiles}, {complex_attribute_05, tallies}, {attribute_value7, used("4")},
        {attribute_value8, used("5")}, {attribute_value9, used("6")}, {attribute_value10, used("7")},
        {multiplier_value, m_explosionsCounterMax},
        {event_attribute11_value,
            finish.number(event_attribute11_value) - game().whiteboard.valueOf(COINS)}});
    describeBoard(finish);
    finish.set(placesInEvents());
    m_reports.report(finish, seashells(true));
    if (extraMoves) return;
    m_boosters.clear();
    m_levelBoosters.clear();
    summarise(finish);
}

// What is left to collect, by the names that the record has from the level's start.
void LevelReports::describeBoard(BOBaseEvent& finish) const {
    const auto* level = game().feature<LevelManager>();
    Quorb::Board* board = level ? level->board() : nullptr;
    if (!board) return;
    finish.set({{difficulty_level, static_cast<int>(board->emitter().GetDifficulty())},
        {attribute_value1, board->turns().GetTurnsLeft()}});
    for (const GoalFields& each : goalFields)
        for (const Quorb::Goal& goal : board->goals())
            if (finish[each.name] == enumName(goal.type))
                finish.set(each.amount, std::max(goal.count.Value() - goal.currentAmount.Value(), 0));
}

// Among the players and among the clubs: in the first event of each sort that runs.
BOReports::Values LevelReports::placesInEvents() const {
    struct Row {
        BOField field;
        EventType type;
        WhiteboardPredefinedId place;
    };
    constexpr Row rows[] = {{player_competition_rank, EventType::BOOSTER, BOOSTER_EVENT_LEADERBOARD_PLACE},
        {player_competition_rank, EventType::RAINBOW, RAINBOW_EVENT_LEADERBOARD_PLACE},
        {rank_among_clan, EventType::CLUB_EVENT, CLUB_CHEST_EVENT_LEADERBOARD_PLACE},
        {rank_among_clan, EventType::RELIC_HUNTER, RELIC_HUNTER_EVENT_LEADERBOARD_PLACE},
        {rank_among_clan, EventType::FLOWER, FLOWER_EVENT_LEADERBOARD_PLACE},
        {rank_among_clan, EventType::SEASHELL, SEASHELL_EVENT_LEADERBOARD_PLACE}};
    const auto* events = game().feature<GameEventsManager>();
    BOReports::Values places;
    for (const Row& row : rows)
        if (events && events->IsGameEventActive(row.type) &&
            std::ranges::find(places, row.field, &BOBaseEvent::Value::field) == places.end())
            places.push_back({row.field, game().whiteboard.valueOf(row.place)});
    return places;
}

// What the player and his club have gathered in levels.
BOReports::Values LevelReports::seashells(bool ofAllClubs) const {
    const auto* events = game().feature<GameEventsManager>();
    if (!events || !events->IsGameEventActive(EventType::SEASHELL)) return {};
    BOReports::Values told = {
        {event_attribute13_name,
            BOReports::EventKeyId(EventType::SEASHELL, events->getGameEvent(EventType::SEASHELL).UniqueId())},
        {event_attribute12_value, game().whiteboard.valueOf(SEASHELLS)}};
    const auto* clubs = game().feature<Clubs::Clubs>();
    if (!clubs || !clubs->MySeashellCVCLb) return told;
    const Standings standings(
        clubs->MySeashellCVCLb->clubs, [](const Clubs::SeashellClub& club) { return club.seashells; });
    if (ofAllClubs) told.push_back({event_complex_map1, standings.asTexts()});
    const int mine = m_reports.clubId();
    if (standings.placeOf(mine) > 0)
        told.insert(told.end(), {{event_attribute13_value, standings.placeOf(mine)},
                                    {event_attribute11_value, standings.scoreOf(mine)}});
    return told;
}

void LevelReports::summarise(const BOBaseEvent& finish) {
    const Json& uid = finish[attribute_name6];
    const BOReports::Values common = {{attribute_name1, finish[keyid]},
        {attribute_value1, finish[attempt_id]}, {attribute_name2, uid}, {attribute_name6, uid}};
    BOBaseEvent explosions(BOKind::BOPlayerActionLevel);
    explosions.set(common);
    explosions.set({{player_action_id, 23}, {attribute_value3, m_explosionsCounter[1]},
        {attribute_value4, m_explosionsCounter[2]}, {attribute_value5, m_explosionsCounter[3]},
        {attribute_value7, m_explosionsCounter[4]}, {attribute_value8, m_explosionsCounter[5]},
        {event_attribute11_value, m_doubleChibiExplosionsCounter}});
    m_reports.report(std::move(explosions), {});
    BOBaseEvent boosters(BOKind::BOPlayerActionLevelBoosters);
    boosters.set(common);
    boosters.set({{player_action_id, 24}, {attribute_value3, m_boostersGenerated[0]},
        {attribute_value4, m_boostersExploded[0]}, {attribute_value7, m_boostersGenerated[1]},
        {attribute_value8, m_boostersExploded[1]}, {event_attribute11_value, m_boostersGenerated[2]},
        {event_attribute12_value, m_boostersExploded[2]}, {event_attribute13_value, m_boostersGenerated[3]},
        {event_attribute14_value, m_boostersExploded[3]}});
    m_reports.report(std::move(boosters), {});
}

// ---- What is made and used in it ---------------------------------------------------------------------------------

void LevelReports::AddBooster(std::string_view type, BoosterAction action) {
    const std::string_view name = actionNames[static_cast<std::size_t>(action)];
    const auto found = std::ranges::find_if(
        m_boosters, [&](const Tally& each) { return each.type == type && each.action == name; });
    if (found != m_boosters.end())
        ++found->count;
    else
        m_boosters.push_back({type, name, 1});
}

void LevelReports::countPowerUp(EPieceType type, bool made) {
    const std::size_t family = familyOf(&Family::pieces, type);
    ++(made ? m_boostersGenerated : m_boostersExploded)[std::min<std::size_t>(family, 4)];
    AddBooster(nameOf(family), made ? BoosterAction::Created : BoosterAction::Activated);
}

void LevelReports::ReportBoostersExplosion(int count) {
    m_explosionsCounterMax = std::max(m_explosionsCounterMax, count);
    ++m_explosionsCounter[static_cast<std::size_t>(std::clamp(count, 0, 5))];
}

void LevelReports::ReportPrelevelBoosters(const BoosterMap& selected, const BoosterMap& infinite) {
    for (const BoosterMap* chosen : {&selected, &infinite})
        for (const auto& [id, pieces] : *chosen) {
            const std::string product = BOReports::WbIdToProductId(id);
            AddBooster(
                nameOf(familyOf<std::string_view>(&Family::products, product)), BoosterAction::Prelevel);
            ++m_levelBoosters[product];
            ReportProductMovementForLevel(
                {.action = ActionId::SelectPreLevel, .product = product, .amount = 1}, true);
        }
}

void LevelReports::ReportBoosterActivation(std::string_view product) {
    AddBooster(nameOf(familyOf(&Family::products, product)), BoosterAction::Activated);
    m_levelBoosters[std::string(product)] = 1;
    ReportProductMovementForLevel(
        {.action = ActionId::Activate, .product = std::string(product), .amount = 1});
}

void LevelReports::ReportProductMovementForLevel(const MoveReason& moved, bool beforeLevel) {
    const int next = beforeLevel ? 1 : 0;
    const bool legendary = m_level.type == CoreGameType::Legendary;
    const int attempt = game().whiteboard.valueOf(GAME_ATTEMPT) + next;
    BOBaseEvent event(BOKind::BOProductMovementLevel);
    event.set(armedBoosters());
    m_reports.report(std::move(event),
        {{movement_source_id, std::to_string(attempt)}, {movement_source_type_id, 1},
            {movement_source_type_name, BOReports::movementSourceTypeNameById(1)},
            {product_action_id, static_cast<int>(moved.action)}, {product_count, moved.amount},
            {product_id, moved.product},
            {keyid, legendary ? BOReports::LevelKeyId(m_level.name, true) : std::to_string(attempt)},
            {package_id, moved.package}, {payment_amount_1, moved.price},
            {payment_product_id_1, BOProduct::Coins}, {attribute_name6, attemptUID(attempt)},
            {attempt_id, replays() + next}, {complex_attribute_02, m_reports.getCurrentEventsList()},
            {event_attribute11_value, legendary ? 1 : 0}, {division, m_level.division},
            {level_version, m_reports.levelVersion()}});
}
