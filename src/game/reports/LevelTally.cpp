#include "reports/LevelTally.h"

#include "LevelMoments.h"
#include "catalogue/TileColours.h"
#include "pieces/Piece.h"

namespace {

// What the back office takes together: its name there, and its place among the counters. The last place is for all others.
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
std::string_view nameOf(std::string_view product) { return nameOf(familyOf(&Family::products, product)); }

constexpr std::string_view actionNames[] = {
    "Prelevel", "LevelPreset", "OutOfMoves", "Chest", "Created", "Activated"};

}  // namespace

void LevelTally::begin(Heart& game) {
    LevelMoments& moments = game.levelMoments;
    moments.powerUpMade.connect(*this, [this](EPieceType type) { count(type, true); });
    moments.powerUpWentOff.connect(*this, [this](EPieceType type) { count(type, false); });
    moments.powerUpsOfTurn.connect(*this, [this](int together) {
        m_explosionsCounterMax = std::max(m_explosionsCounterMax, together);
        ++m_explosionsCounter[static_cast<std::size_t>(std::clamp(together, 0, 5))];
    });
    moments.pearlsJoined.connect(*this, [this] { ++m_doubleChibiExplosionsCounter; });
    moments.pieceGone.connect(*this, [this](Piece& piece, Piece*) {
        const auto* colour =
            std::ranges::find(tileColours, piece.m_type, &std::pair<EPieceType, const char*>::first);
        if (colour != std::end(tileColours)) ++m_collected[colour->second];
    });
}

// ---- Counted -----------------------------------------------------------------------------------------------------

void LevelTally::AddBooster(std::string_view type, BoosterAction action) {
    const std::string_view name = actionNames[static_cast<std::size_t>(action)];
    const auto found = std::ranges::find_if(
        m_boosters, [&](const Boosters& each) { return each.type == type && each.action == name; });
    if (found != m_boosters.end())
        ++found->count;
    else
        m_boosters.push_back({type, name, 1});
}

void LevelTally::AddBoosters(std::span<const EPieceType> powerUps, BoosterAction action) {
    for (const EPieceType each : powerUps) AddBooster(nameOf(familyOf(&Family::pieces, each)), action);
}

void LevelTally::count(EPieceType powerUp, bool made) {
    const std::size_t family = familyOf(&Family::pieces, powerUp);
    auto& counters = made ? m_boostersGenerated : m_boostersExploded;
    ++counters[std::min(family, counters.size() - 1)];
    AddBooster(nameOf(family), made ? BoosterAction::Created : BoosterAction::Activated);
}

void LevelTally::chosen(const std::string& product) {
    AddBooster(nameOf(product), BoosterAction::Prelevel);
    ++m_levelBoosters[product];
}

void LevelTally::used(const std::string& product) {
    AddBooster(nameOf(product), BoosterAction::Activated);
    m_levelBoosters[product] = 1;
}

void LevelTally::levelBegan() {
    m_explosionsCounter = {};
    m_explosionsCounterMax = m_doubleChibiExplosionsCounter = 0;
    m_boostersGenerated = m_boostersExploded = {};
    m_collected.clear();
}

void LevelTally::levelEnded() {
    m_boosters.clear();
    m_levelBoosters.clear();
}

// ---- Told --------------------------------------------------------------------------------------------------------

BOReports::Values LevelTally::ofLevel() const {
    Json tiles = Json::object(), boosters = Json::array();
    for (const auto& [colour, count] : m_collected) tiles[colour] = count;
    for (const Boosters& each : m_boosters)
        boosters.push_back(
            {{"attribute_id", each.type}, {"attribute_name", each.action}, {"attribute_value", each.count}});
    const auto ofProduct = [this](const char* product) {
        const auto found = m_levelBoosters.find(product);
        return found == m_levelBoosters.end() ? 0 : found->second;
    };
    return {{event_complex_map3, tiles}, {complex_attribute_05, boosters}, {attribute_value7, ofProduct("4")},
        {attribute_value8, ofProduct("5")}, {attribute_value9, ofProduct("6")},
        {attribute_value10, ofProduct("7")}, {multiplier_value, m_explosionsCounterMax}};
}

void LevelTally::summarise(const BOBaseEvent& finish) const {
    const Json& uid = finish[attribute_name6];
    const BOReports::Values level = {{attribute_name1, finish[keyid]}, {attribute_value1, finish[attempt_id]},
        {attribute_name2, uid}, {attribute_name6, uid}};
    BOBaseEvent explosions(BOKind::BOPlayerActionLevel);
    explosions.set(level);
    m_reports.report(std::move(explosions),
        {{player_action_id, 23}, {attribute_value3, m_explosionsCounter[1]},
            {attribute_value4, m_explosionsCounter[2]}, {attribute_value5, m_explosionsCounter[3]},
            {attribute_value7, m_explosionsCounter[4]}, {attribute_value8, m_explosionsCounter[5]},
            {event_attribute11_value, m_doubleChibiExplosionsCounter}});
    BOBaseEvent boosters(BOKind::BOPlayerActionLevelBoosters);
    boosters.set(level);
    m_reports.report(std::move(boosters),
        {{player_action_id, 24}, {attribute_value3, m_boostersGenerated[0]},
            {attribute_value4, m_boostersExploded[0]}, {attribute_value7, m_boostersGenerated[1]},
            {attribute_value8, m_boostersExploded[1]}, {event_attribute11_value, m_boostersGenerated[2]},
            {event_attribute12_value, m_boostersExploded[2]},
            {event_attribute13_value, m_boostersGenerated[3]},
            {event_attribute14_value, m_boostersExploded[3]}});
}
