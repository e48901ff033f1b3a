#include "model/Numbers.h"

#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"
#include "model/Editor.h"

#include <algorithm>
#include <cmath>
#include <numeric>

using enum EPieceType;

namespace {

using Row = GoalsProperty::Row;

constexpr Row itself(EPieceType goal, std::string_view name) { return {goal, name, {goal}}; }

// In the order in which levels list them.
constexpr Row goalRows[] = {
    itself(BALL_RED, "Flowers"),
    itself(BALL_BLUE, "Drops"),
    itself(BALL_GREEN, "Leaves"),
    itself(BALL_YELLOW, "Stars"),
    itself(BALL_PURPLE, "Shells"),
    itself(BALL_ORANGE, "Oranges"),
    itself(PINAPPLE, "Pineapples"),
    {ACORN_1, "Acorns", {ACORN_1, ACORN_2}},
    itself(DROPPER, "Jars"),
    {STATIC_BLOCK_1, "Crates", {STATIC_BLOCK_1, STATIC_BLOCK_3}},
    {STATIC_BLOCK_4_HIT_1, "Stones", {STATIC_BLOCK_4_HIT_1, STATIC_BLOCK_4_HIT_4}},
    {BUBBLE_1, "Bubbles", {BUBBLE_1, BUBBLE_3}},
    {LINE_1_ROCKET_EITHER, "Rockets", {LINE_1_ROCKET_HORZ}, {LINE_1_ROCKET_VERT}, {LINE_1_ROCKET_EITHER}},
    itself(DIAMOND_5, "Bombs"),
    {LINE_3_ROCKET_EITHER, "Triple rockets", {LINE_3_ROCKET_HORZ}, {LINE_3_ROCKET_VERT},
        {LINE_3_ROCKET_EITHER}},
    itself(DIAMOND_9, "Barrels"),
    itself(RECHARGEABLE, "Rainbow pearls"),
    {CAGE, "Cages", {CAGE}, {CAGE_FLIPPED}, {DOUBLE_CAGE, TRIPPLE_CAGE}},
    {ICE, "Ice", {ICE}, {ICE_2_HIT}},
    itself(POWERUP_BLOCKER, "Sea urchins"),
    {COLOR_BLOCK, "Painted boxes", {COLOR_BLOCK_RED, COLOR_BLOCK_ORANGE}},
    {FALLING_COLOR_BLOCK, "Floats", {FALLING_COLOR_BLOCK_RED, FALLING_COLOR_BLOCK_ORANGE}},
    {OBJECTIVE, "White pearls"},
    {EXPENDING_BLOCKER, "Water", {EXPENDING_BLOCKER}, {WATER_SPAWNER_FULL, WATER_SPAWNER_HALF}},
    {BALL_CHANGEABLE_RED, "Turning flowers"},
    {BALL_CHANGEABLE_BLUE, "Turning drops"},
    {BALL_CHANGEABLE_GREEN, "Turning leaves"},
    {BALL_CHANGEABLE_YELLOW, "Turning stars"},
    {BALL_CHANGEABLE_PURPLE, "Turning shells"},
    {BALL_CHANGEABLE_ORANGE, "Turning oranges"},
    {MULTI_SLOT_STATIC_OBJECTIVE, "Leaves of bushes", {MULTI_SLOT_STATIC_BLOCKER_9}},
    {MULTI_SLOT_STATIC_COLOR_OBJECTIVE, "Blossoms of painted bushes",
        {MULTI_SLOT_STATIC_BLOCKER_RED, MULTI_SLOT_STATIC_BLOCKER_ORANGE}},
    {DOUBLE_HIT_POWERUP_BLOCKER_1, "Coconuts", {DOUBLE_HIT_POWERUP_BLOCKER_1, DOUBLE_HIT_POWERUP_BLOCKER_2}},
    itself(MULTI_SLOT_DROPPER, "Large jars"),
    {COLOR_RECIEVED_GOAL, "Compasses", {COLOR_RECIEVING_NEUTRAL, COLOR_RECIEVED_ORANGE}},
    itself(STATIC_POWERUP_BLOCKER, "Magic stones"),
    {CONSECUTIVE_BLOCKER_2, "Turtles", {CONSECUTIVE_BLOCKER_1, CONSECUTIVE_BLOCKER_2}},
    {GROUP_STATIC_GOAL, "Eggs", {GROUP_STATIC_BLOCKER_1, GROUP_STATIC_BLOCKER_2}},
    itself(SWIPING_POWERUP_BLOCKER, "Frogs"),
    {MULTI_TANK_STATIC_BLOCK_OBJECTIVE, "Jellyfish of all colours", {MULTI_TANK_STATIC_BLOCK}},
    {STATE_CHANGING_FALLING, "Mangos", {STATE_CHANGING_STATIC, STATE_CHANGING_FALLING}},
    {COLOR_BLOCKING_BLOCKER_RED_2, "Red thorns", {COLOR_BLOCKING_BLOCKER_RED_2},
        {COLOR_BLOCKING_BLOCKER_RED}},
    {COLOR_BLOCKING_BLOCKER_BLUE_2, "Blue thorns", {COLOR_BLOCKING_BLOCKER_BLUE_2},
        {COLOR_BLOCKING_BLOCKER_BLUE}},
    {COLOR_BLOCKING_BLOCKER_GREEN_2, "Green thorns", {COLOR_BLOCKING_BLOCKER_GREEN_2},
        {COLOR_BLOCKING_BLOCKER_GREEN}},
    {COLOR_BLOCKING_BLOCKER_PURPLE_2, "Purple thorns", {COLOR_BLOCKING_BLOCKER_PURPLE_2},
        {COLOR_BLOCKING_BLOCKER_PURPLE}},
    {COLOR_BLOCKING_BLOCKER_ORANGE_2, "Orange thorns", {COLOR_BLOCKING_BLOCKER_ORANGE_2},
        {COLOR_BLOCKING_BLOCKER_ORANGE}},
    {COLOR_BLOCKING_BLOCKER_YELLOW_2, "Yellow thorns", {COLOR_BLOCKING_BLOCKER_YELLOW_2},
        {COLOR_BLOCKING_BLOCKER_YELLOW}},
    itself(CHANGING_SIDE_HIT_BLOCKER, "Targets"),
    {CHANGING_SIDE_HIT_COLOR_BLOCKER, "Painted gates",
        {CHANGING_SIDE_HIT_BLOCKER_RED, CHANGING_SIDE_HIT_BLOCKER_ORANGE}},
    itself(CLIMBING_BLOCKER, "Blowfish"),
    {COLOR_CHANGING_BLOCKER_GOAL, "Chameleons", {COLOR_CHANGING_BLOCKER_RED, COLOR_CHANGING_BLOCKER_ORANGE}},
    {TOTEM_LOCK_BLOCKER_GOAL, "Totems", {TOTEM_LOCK_BLOCKER_LOCKED, TOTEM_LOCK_BLOCKER_UNLOCKED}},
    {DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1, "Magic coconuts",
        {DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1, DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2}},
    {REMOVABLE_OBJECTIVE, "Clown fish"},
    {COLOR_CHANGING_BLOCKER_STATIC_GOAL, "Lanterns",
        {COLOR_CHANGING_BLOCKER_STATIC_RED, COLOR_CHANGING_BLOCKER_STATIC_ORANGE}},
    {STATE_GROUP_BLOCKER_GOAL, "Fences",
        {STATE_GROUP_BLOCKER_OFF_VERTICAL_START, STATE_GROUP_BLOCKER_ON_HORIZONTAL_END}},
    {LOCK_UNLOCK_BLOCK_GOAL, "Chests", {LOCK_UNLOCK_BLOCK}, {LOCK_UNLOCK_BLOCK_OPEN}},
    {SNAKE, "Snakes", {BASKET_RED, SNAKE}},
    {BUBBLE_SPAWNER_GOAL, "Arms of the octopus", {BUBBLE_SPAWNER}},
    itself(WATERMELON_HALF, "Halves of melons"),
    {JEMS_WHEEL_BLOCKER_GOAL, "Jewel wheels", {JEMS_WHEEL_BLOCKER}},
    {PACKAGE_GOAL, "Parcels", {SINGLE_PACKAGE_1, SINGLE_PACKAGE_2}},
    {COLOR_8HIT_JELLY, "Jellyfish", {COLOR_8HIT_BLOCKER}},
    {MUSICAL_NOTE_GOAL, "Notes"},
    {CLIMBING_COLOR_ANIMATED_BLOCKER_GOAL, "Tree frogs",
        {CLIMBING_COLOR_ANIMATED_BLOCKER_RED, CLIMBING_COLOR_ANIMATED_BLOCKER_ORANGE}},
    {CRYSTAL_GOAL, "Crystals", {CRYSTAL_RED, CRYSTAL_ORANGE}},
    itself(SAND, "Sand"),
    itself(CRAB, "Crabs"),
    itself(SEASHELL, "Seashells"),
    itself(HIVE, "Hives"),
    itself(BANANA_CREATOR, "Bananas"),
    itself(HULA_DOLL, "Dancers"),
    {CHARGED_TILE_GOAL, "Charged tiles", {CHARGED_TILE_RED, CHARGED_TILE_ORANGE}},
    itself(COBWEB, "Nets"),
    itself(TREE_STUMP, "Stumps"),
    itself(ICE_SPAWNER, "Penguins"),
};

constexpr ChanceCollection::Column chanceColumns[] = {
    {"First fill", &Level::initChance, &Level::initChance},
    {"Refill", &Level::emitChance, &Level::emitChance},
    {"At most", &Level::maxChance, &Level::maxChance},
    {"First fill", &Level::init2Chance, &Level::initChance},
    {"Refill", &Level::emit2Chance, &Level::emitChance},
    {"At most", &Level::max2Chance, &Level::maxChance},
    {"First fill", &Level::init3Chance, &Level::initChance},
    {"Refill", &Level::emit3Chance, &Level::emitChance},
    {"At most", &Level::max3Chance, &Level::maxChance},
};

// What makes a kind as frequent among the others of a list as that number does in the first one.
int asOftenAs(int number, std::size_t kind, ChanceCollection::Weights first, ChanceCollection::Weights list) {
    constexpr double most = 9999;  // what one can type
    first[kind] = list[kind] = 0;
    const double all = std::reduce(first.begin(), first.end()), here = std::reduce(list.begin(), list.end());
    return all == 0 || here == 0 ? number : static_cast<int>(std::min(std::ceil(number * here / all), most));
}

constexpr bool isIn(EPieceType type, const GoalsProperty::Kinds& kinds) {
    return type != UNKNOWN &&
           (type == kinds.first || (kinds.last != UNKNOWN && isWithin(type, kinds.first, kinds.last)));
}

}  // namespace

// ---- Goals -------------------------------------------------------------------------------------------------------

std::span<const Row> GoalsProperty::rows() { return goalRows; }

void GoalsProperty::FromLevel(const Level& level) {
    Reset();
    moves = level.turnsMax;
    for (const Goal& goal : level.goals.value_or(std::vector<Goal>())) {
        const auto row = std::ranges::find(rows(), goal.type, &Row::goal);
        if (row != rows().end()) counts[static_cast<std::size_t>(row - rows().begin())] = goal.count;
    }
}

void GoalsProperty::ToLevel(Level& level) const {
    std::vector<Goal> others = level.goals.value_or(std::vector<Goal>());
    std::erase_if(others,
        [](const Goal& goal) { return std::ranges::find(rows(), goal.type, &Row::goal) != rows().end(); });
    level.timeMax = 0;
    level.turnsMax = moves;
    level.goals.emplace();
    for (std::size_t row = 0; row < counts.size(); ++row)
        if (counts[row] > 0) level.goals->push_back({rows()[row].goal, counts[row]});
    level.goals->insert(level.goals->end(), others.begin(), others.end());
}

void GoalsProperty::Reset() { std::ranges::fill(counts, 0); }

int GoalsProperty::CalculateBlockerGoalCount(const Quorb::Editor& editor, const Row& row) {
    int count = 0;
    editor.eachPiece([&](Point, const Quorb::Editor::Piece& piece) {
        const ElementRule& rule = elementRule(piece.type);
        if (isIn(piece.type, row.counted) || isIn(piece.type, row.also) || isIn(piece.type, row.more))
            count += rule.leafGoal == row.goal ? std::max(rule.leaves, 1) : 1;
    });
    return count;
}

// ---- Chances -----------------------------------------------------------------------------------------------------

std::span<const ChanceCollection::Column> ChanceCollection::columns() { return chanceColumns; }

void ChanceCollection::type(std::size_t column, std::size_t kind, int number) {
    constexpr std::size_t limits = 2;  // the column in which a 0 takes nothing away
    const Weights before = numbers[column];
    numbers[column][kind] = number;
    if (column >= listsOfSet) return;
    const bool comesOrGoes = column != limits && (before[kind] == 0) != (number == 0);
    for (std::size_t other = column + listsOfSet; other < numbers.size(); other += listsOfSet) {
        Weights& weights = numbers[other];
        if (weights == before)
            weights[kind] = number;
        else if (comesOrGoes)
            weights[kind] = asOftenAs(number, kind, before, weights);
    }
}

void ChanceCollection::FromLevel(const Level& level) {
    Reset();
    for (std::size_t column = 0; column < numbers.size(); ++column) {
        const Chances& own = level.*columns()[column].list;
        const std::vector<int> list =
            (own ? own : level.*columns()[column].otherwise).value_or(std::vector<int>());
        for (std::size_t kind = 0; kind < kinds && kind + 1 < list.size(); ++kind)
            numbers[column][kind] = list[kind + 1];
    }
    replaysForChance2 = level.replaysForChance2;
}

void ChanceCollection::ToLevel(Level& level) const {
    for (std::size_t column = 0; column < numbers.size(); ++column) {
        Chances& list = level.*columns()[column].list;
        list = {0};
        list->insert(list->end(), numbers[column].begin(), numbers[column].end());
    }
    level.replaysForChance2 = replaysForChance2;
}

void ChanceCollection::Reset() {
    for (auto& column : numbers) column.fill(0);
}

int ChanceCollection::defaultSecondChanceCount(int levelNumber) {
    struct Step {
        int upTo, count;
    };
    for (const auto& [upTo, count] :
        {Step{200, 3}, Step{400, 4}, Step{500, 5}, Step{600, 6}, Step{800, 7}, Step{999, 8}})
        if (levelNumber <= upTo) return count;
    return 9;
}

// ---- Power-ups ---------------------------------------------------------------------------------------------------

void PowerUpsProp::FromLevel(const Level& level) {
    for (const PowerUp& rule : level.powerUps.value_or(std::vector<PowerUp>())) {
        const auto kind = std::ranges::find(kinds, rule.type);
        if (kind == kinds.end()) continue;
        pieces[static_cast<std::size_t>(kind - kinds.begin())] = rule.pieces;
        fill[static_cast<std::size_t>(kind - kinds.begin())] = rule.fill;
    }
}

void PowerUpsProp::ToLevel(Level& level) const {
    level.powerUps.emplace();
    for (std::size_t kind = 0; kind < kinds.size(); ++kind)
        level.powerUps->push_back({kinds[kind], pieces[kind], fill[kind]});
}
