/*
 * Counts what happens in a level and turns the numbers into values and reports for the back
 * office. The handlers that begin connects raise the counters during play, while chosen, used and
 * AddBoosters add boosters. levelBegan clears what play has counted, and levelEnded clears the
 * boosters. ofLevel reads both sets, so it must be called before levelEnded, and summarise before
 * the next levelBegan.
 */
#include "reports/LevelTally.h"

#include "LevelMoments.h"
#include "catalogue/TileColours.h"
#include "pieces/Piece.h"
#include "player/Good.h"

namespace {

// Pieces that the back office counts as one kind, and its name for them. The counters of the kinds have the
// order of the list below. The last counter is for all other pieces.
struct Family {
    std::string_view name;
    std::vector<EPieceType> pieces;
};
// summarise picks the first four counters by fixed index, so a family put in the middle of this
// list would move the later numbers into other report fields.
const std::vector<Family>& families() {
    using enum EPieceType;
    static const std::vector<Family> all = {{"SmallBomb", {DIAMOND_5}},
        {"Rocket", {LINE_1_ROCKET_HORZ, LINE_1_ROCKET_VERT, LINE_1_ROCKET_EITHER}},
        {"Rocket3", {LINE_3_ROCKET_HORZ, LINE_3_ROCKET_VERT, LINE_3_ROCKET_EITHER}}, {"BigBomb", {DIAMOND_9}},
        {"Chibi", {RECHARGEABLE}}};
    return all;
}

// Gives the index in families(), such as 3 for DIAMOND_9. A piece of no family gives 5, the size
// of the list, which nameOf turns into "Unknown".
std::size_t familyOf(EPieceType piece) {
    const auto found = std::ranges::find_if(
        families(), [piece](const Family& each) { return std::ranges::count(each.pieces, piece) > 0; });
    return static_cast<std::size_t>(found - families().begin());
}
constexpr std::string_view unknown = "Unknown";
std::string_view nameOf(std::size_t family) {
    return family < families().size() ? families()[family].name : unknown;
}
std::string_view nameOf(std::string_view product) {
    const std::string_view name = goodOf(product).tally;
    return name.empty() ? unknown : name;
}

// Indexed by the value of BoosterAction, so both must keep the same order: Created is 4 and gives
// "Created".
constexpr std::string_view actionNames[] = {
    "Prelevel", "LevelPreset", "OutOfMoves", "Chest", "Created", "Activated"};

}  // namespace

void LevelTally::begin(Heart& game) {
    LevelMoments& moments = game.levelMoments;
    moments.powerUpMade.connect(*this, [this](EPieceType type) { count(type, true); });
    moments.powerUpWentOff.connect(*this, [this](EPieceType type) { count(type, false); });
    moments.powerUpsOfTurn.connect(*this, [this](int together) {
        // The maximum takes the true number, while the array has six places. A turn with 7
        // power-ups can raise the maximum to 7 and is counted at index 5.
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

// ---- Counted ------------------------------------------------------------------------------------

void LevelTally::AddBooster(std::string_view type, BoosterAction action) {
    const std::string_view name = actionNames[static_cast<std::size_t>(action)];
    // One entry stands for each pair of type and action. The entries hold views, not copies, so
    // the text behind type must live until levelEnded clears the list.
    const auto found = std::ranges::find_if(
        m_boosters, [&](const Boosters& each) { return each.type == type && each.action == name; });
    if (found != m_boosters.end())
        ++found->count;
    else
        m_boosters.push_back({type, name, 1});
}

// Changes the list alone: power-ups added here are not in the generated numbers that summarise
// sends.
void LevelTally::AddBoosters(std::span<const EPieceType> powerUps, BoosterAction action) {
    for (const EPieceType each : powerUps) AddBooster(nameOf(familyOf(each)), action);
}

void LevelTally::count(EPieceType powerUp, bool made) {
    const std::size_t family = familyOf(powerUp);
    auto& counters = made ? m_boostersGenerated : m_boostersExploded;
    // The limit keeps index 5, that of a piece without a family, inside the five counters: it is
    // counted at 4.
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
    // m_boosters and m_levelBoosters stay as they are: boosters chosen before the level are
    // already in them and would otherwise be missing from its report.
    m_explosionsCounter = {};
    m_explosionsCounterMax = m_doubleChibiExplosionsCounter = 0;
    m_boostersGenerated = m_boostersExploded = {};
    m_collected.clear();
}

void LevelTally::levelEnded() {
    m_boosters.clear();
    m_levelBoosters.clear();
}

// ---- Told ---------------------------------------------------------------------------------------

BOReports::Values LevelTally::ofLevel() const {
    Json tiles = Json::object(), boosters = Json::array();
    for (const auto& [colour, count] : m_collected) tiles[colour] = count;
    for (const Boosters& each : m_boosters)
        boosters.push_back(
            {{"attribute_id", each.type}, {"attribute_name", each.action}, {"attribute_value", each.count}});
    BOReports::Values told = {{event_complex_map3, tiles}, {complex_attribute_05, boosters},
        {multiplier_value, m_explosionsCounterMax}};
    // Each of the four fields is told, with 0 for a product that has no entry.
    for (const BoosterFields& each : boosterFields) {
        const auto found = m_levelBoosters.find(each.product);
        told.push_back({each.usedField, found == m_levelBoosters.end() ? 0 : found->second});
    }
    return told;
}

void LevelTally::summarise(const BOBaseEvent& finish) const {
    const Json& uid = finish[attribute_name6];
    const BOReports::Values level = {{attribute_name1, finish[keyid]}, {attribute_value1, finish[attempt_id]},
        {attribute_name2, uid}, {attribute_name6, uid}};
    BOBaseEvent explosions(BOKind::BOPlayerActionLevel);
    explosions.set(level);
    // Turns without a power-up, at index 0, are not sent. Index 5 holds the turns with five or
    // more.
    m_reports.report(std::move(explosions),
        {{player_action_id, 23}, {attribute_value3, m_explosionsCounter[1]},
            {attribute_value4, m_explosionsCounter[2]}, {attribute_value5, m_explosionsCounter[3]},
            {attribute_value7, m_explosionsCounter[4]}, {attribute_value8, m_explosionsCounter[5]},
            {event_attribute11_value, m_doubleChibiExplosionsCounter}});
    BOBaseEvent boosters(BOKind::BOPlayerActionLevelBoosters);
    boosters.set(level);
    // The pairs are generated and exploded, in the order of families(). Some fields also occur in
    // the report above with another meaning, so player_action_id must tell the two apart.
    m_reports.report(std::move(boosters),
        {{player_action_id, 24}, {attribute_value3, m_boostersGenerated[0]},
            {attribute_value4, m_boostersExploded[0]}, {attribute_value7, m_boostersGenerated[1]},
            {attribute_value8, m_boostersExploded[1]}, {event_attribute11_value, m_boostersGenerated[2]},
            {event_attribute12_value, m_boostersExploded[2]},
            {event_attribute13_value, m_boostersGenerated[3]},
            {event_attribute14_value, m_boostersExploded[3]}});
}
