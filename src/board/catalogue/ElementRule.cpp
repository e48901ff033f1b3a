#include "catalogue/ElementRule.h"

#include "catalogue/AllPieceTypes.h"

#include <algorithm>
#include <array>

using enum EPieceType;
using enum Reach;

namespace {

// Values that all elements of a family share.
constexpr ElementRule cage{.layer = true,
    .rank = 4,
    .stopsTaps = true,
    .shields = true,
    .stopsFalls = true,  // it holds its tile in place and lets nothing fall through
    .pop = noHigherCover,
    .powerUp = always,
    .booster = always,
    .hitSound = SOUND_EVENTS_CAGE_SOUND,
    .depth = 0.79f};
constexpr ElementRule ice{.layer = true,
    .rank = 4,
    .falls = true,  // it falls with its tile
    .stopsTaps = true,
    .shields = true,
    .pop = noHigherCover,
    .powerUp = always,
    .booster = always,
    .depth = 0.7941f};
constexpr ElementRule crystal{
    .layer = true, .rank = 12, .stopsTaps = true, .shields = true, .stopsFalls = true, .goal = CRYSTAL_GOAL};
constexpr ElementRule cobweb{
    .layer = true, .rank = 10, .stopsTaps = true, .shields = true, .powerUp = always, .booster = always};
constexpr ElementRule bubble{.layer = true, .rank = 100};
constexpr ElementRule collected{.endShows = false};  // a piece that only flies to its goal
constexpr ElementRule falling{.falls = true};
constexpr ElementRule nut{.falls = true, .pop = uncovered, .powerUp = uncovered, .booster = always};
constexpr ElementRule toughNut{.falls = true, .powerUp = uncovered, .booster = always};
constexpr ElementRule block{.pop = uncovered,
    .powerUp = uncovered,
    .booster = always,
    .stageSound = SOUND_EVENTS_MONSTER_PLANT_BLOCKER_SOUND};
constexpr ElementRule package{.pop = uncovered,
    .powerUp = uncovered,
    .booster = always,
    .hitSound = SOUND_EVENTS_MONSTER_PLANT_BLOCKER_SOUND,
    .neverFrozen = true};
constexpr ElementRule standing{.pop = uncovered, .powerUp = uncovered, .booster = always};
constexpr ElementRule bare{.pop = always, .powerUp = always, .booster = always};
constexpr ElementRule fallingTarget{
    .falls = true, .pop = uncovered, .powerUp = uncovered, .booster = uncovered};
constexpr ElementRule climber{.falls = true,
    .pop = uncovered,
    .powerUp = uncovered,
    .booster = uncovered,
    .ownColor = true,
    .goal = CLIMBING_COLOR_ANIMATED_BLOCKER_GOAL,
    .birthClip = "idle"};
constexpr ElementRule target{.pop = uncovered, .powerUp = uncovered, .booster = uncovered};

constexpr ElementRule row(EPieceType type, ElementRule like, EPieceType next = UNKNOWN) {
    like.type = type;
    like.next = next;
    return like;
}
constexpr ElementRule sixColors(EPieceType red, ElementRule like) {
    like.type = red;
    like.last = red + 5;
    return like;
}
constexpr ElementRule unseen(ElementRule like) {
    like.endShows = false;
    return like;
}
constexpr ElementRule leaves(int count, EPieceType goal) {
    ElementRule like = target;
    like.shape = Shape::square;
    like.leaves = count;
    like.leafGoal = goal;
    return like;
}
constexpr ElementRule colored(ElementRule like, EPieceType goal = UNKNOWN, EPieceType next = UNKNOWN) {
    like.ownColor = true;
    like.goal = goal;
    like.next = next;
    return like;
}
constexpr ElementRule link(EPieceType head) {
    ElementRule like = bare;
    like.neverFrozen = true;
    like.leadsTo = head;
    return like;
}
constexpr ElementRule leadsTo(EPieceType goal, ElementRule like) {
    like.leadsTo = goal;
    return like;
}
constexpr ElementRule stageOf(EPieceType before, ElementRule like) {
    like.stageOf = before;
    return like;
}
constexpr ElementRule gives(EPieceType goal, ElementRule like) {
    like.leafGoal = goal;
    return like;
}
constexpr ElementRule sends(int count, EPieceType goal, ElementRule like) {
    like.leaves = count;
    return gives(goal, like);
}
constexpr ElementRule leavesBelow(ElementRule like = falling) {
    like.leavesBelow = true;
    return like;
}
constexpr ElementRule shaped(Shape shape, ElementRule like) {
    like.shape = shape;
    return like;
}

constexpr ElementRule rules[] = {
    sixColors(BALL_RED, {}),  // the rules of plain tiles are in the board itself

    // Covers.
    row(CAGE, cage),
    row(CAGE_FLIPPED, cage),
    row(DOUBLE_CAGE, cage, CAGE),
    row(TRIPPLE_CAGE, cage, DOUBLE_CAGE),
    row(ICE, ice),
    row(ICE_2_HIT, ice, ICE),
    row(COBWEB, cobweb),
    row(BUBBLE_1, bubble),
    unseen(row(BUBBLE_2, bubble, BUBBLE_1)),
    unseen(row(BUBBLE_3, bubble, BUBBLE_2)),
    unseen(sixColors(CRYSTAL_RED, crystal)),
    {.type = SEASHELL,
        .layer = true,
        .rank = 2,
        .falls = true,
        .shields = true,
        .pop = always,
        .powerUp = always,
        .booster = always,
        .leafGoal = CRAB},
    {.type = CRAB, .layer = true, .rank = 1, .falls = true},

    // Sand can be hit. The droppers and the climbing piece can't: the player has to bring them down to the
    // lower edge of the board.
    row(SAND, gives(CRAB, nut)),
    row(DROPPER, leavesBelow()),
    unseen(row(CLIMBING_BLOCKER, leavesBelow())),
    row(MULTI_SLOT_DROPPER, shaped(Shape::squareUpwards, leavesBelow())),

    {.type = PINMAP0,
        .last = PINMAP5,
        .layer = true,
        .stopsTaps = true,
        .shields = true,
        .stopsFalls = true,
        .pop = always,
        .powerUp = always,
        .booster = always,
        .endShows = false},

    // Blockers that fall like tiles.
    row(ACORN_1, nut),
    row(ACORN_2, nut, ACORN_1),
    row(PINAPPLE, nut),
    row(SNAKE, nut),
    row(DOUBLE_HIT_POWERUP_BLOCKER_1, nut),
    row(DOUBLE_HIT_POWERUP_BLOCKER_2, toughNut, DOUBLE_HIT_POWERUP_BLOCKER_1),
    row(DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1, toughNut),
    row(DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2, toughNut, DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1),
    {.type = POWERUP_BLOCKER, .falls = true, .powerUp = always, .booster = always},
    {.type = SWIPING_POWERUP_BLOCKER, .falls = true, .powerUp = uncovered, .booster = uncovered},
    row(TURNS_GIVING_BLOCK_1, fallingTarget),
    row(TURNS_GIVING_BLOCK_3, fallingTarget),
    row(TURNS_GIVING_BLOCK_5, fallingTarget),
    row(TOTEM_LOCK_BLOCKER_LOCKED, falling),
    row(TOTEM_LOCK_BLOCKER_UNLOCKED, fallingTarget),

    {.type = STATE_CHANGING_FALLING,
        .falls = true,
        .pop = uncovered,
        .powerUp = uncovered,
        .booster = uncovered,
        .birthClip = "Transform"},
    sixColors(CLIMBING_COLOR_ANIMATED_BLOCKER_RED, climber),

    // Blocks that stand still.
    row(STATIC_BLOCK_1, block),
    row(STATIC_BLOCK_2, block, STATIC_BLOCK_1),
    row(STATIC_BLOCK_3, block, STATIC_BLOCK_2),
    row(STATIC_BLOCK_4_HIT_1, block),
    row(STATIC_BLOCK_4_HIT_2, block, STATIC_BLOCK_4_HIT_1),
    row(STATIC_BLOCK_4_HIT_3, block, STATIC_BLOCK_4_HIT_2),
    row(STATIC_BLOCK_4_HIT_4, block, STATIC_BLOCK_4_HIT_3),
    unseen(row(STATE_CHANGING_STATIC, block, STATE_CHANGING_FALLING)),
    row(SINGLE_PACKAGE_1, package, SINGLE_PACKAGE_2),
    {.type = SINGLE_PACKAGE_2,
        .pop = uncovered,
        .powerUp = uncovered,
        .booster = always,
        .hitSound = SOUND_EVENTS_MONSTER_PLANT_BLOCKER_SOUND,
        .goal = PACKAGE_GOAL,
        .neverFrozen = true},
    {.type = STATIC_POWERUP_BLOCKER, .powerUp = always, .booster = always},

    // Chains. The head of a chain lays out its links.
    row(HIVE, {.neverFrozen = true}),
    unseen(row(BEE, link(HIVE))),
    row(BANANA_CREATOR, link(BANANA_CREATOR)),
    row(BANANA_CLUSTER, link(BANANA_CREATOR)),

    // Blockers that fill a whole row or column: first the parts that are off, then those that are on.
    {.type = STATE_GROUP_BLOCKER_OFF_VERTICAL_START,
        .last = STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END,
        .pop = uncovered,
        .powerUp = uncovered,
        .booster = uncovered,
        .goal = STATE_GROUP_BLOCKER_GOAL,
        .neverFrozen = true,
        .endShows = false},
    {.type = STATE_GROUP_BLOCKER_ON_VERTICAL_START,
        .last = STATE_GROUP_BLOCKER_ON_HORIZONTAL_END,
        .goal = STATE_GROUP_BLOCKER_GOAL,
        .neverFrozen = true},

    // Blockers that wait for a colour, or have one of their own.
    sixColors(COLOR_BLOCK_RED, colored(standing, COLOR_BLOCK)),
    sixColors(FALLING_COLOR_BLOCK_RED, colored(nut, FALLING_COLOR_BLOCK)),
    sixColors(COLOR_RECIEVED_RED, stageOf(COLOR_RECIEVING_NEUTRAL, colored(nut, COLOR_RECIEVED_GOAL))),
    row(COLOR_RECIEVING_NEUTRAL, leadsTo(COLOR_RECIEVED_GOAL, fallingTarget)),
    sixColors(COLOR_CHANGING_BLOCKER_RED, nut),
    unseen(row(COLOR_CHANGING_BLOCKER_GOAL, nut)),  // one goal for all colours
    sixColors(COLOR_CHANGING_BLOCKER_STATIC_RED, standing),
    unseen(row(COLOR_CHANGING_BLOCKER_STATIC_GOAL, standing)),  // one goal for all colours
    row(CHANGING_SIDE_HIT_BLOCKER, fallingTarget),
    sixColors(CHANGING_SIDE_HIT_BLOCKER_RED, colored(fallingTarget, CHANGING_SIDE_HIT_COLOR_BLOCKER)),
    sixColors(BASKET_RED, colored(standing, UNKNOWN, SNAKE)),
    unseen(sixColors(COLOR_BLOCKING_BLOCKER_RED, target)),
    sixColors(COLOR_BLOCKING_BLOCKER_RED_2, bare),
    row(CONSECUTIVE_BLOCKER_1, fallingTarget),
    row(CONSECUTIVE_BLOCKER_2, stageOf(CONSECUTIVE_BLOCKER_1, fallingTarget)),

    {.type = BOTTLE_RED,
        .last = BOTTLE_ORANGE,
        .falls = true,
        .pop = uncovered,
        .powerUp = always,
        .booster = always,
        .ownColor = true,
        .leadsTo = CRYSTAL_GOAL},

    // Elements that open, hatch, burst or overflow.
    row(DOUBLE_PACKAGE_1, shaped(Shape::tall, target)),
    row(DOUBLE_PACKAGE_2, shaped(Shape::tall, target)),
    row(DOUBLE_PACKAGE_3, shaped(Shape::tall, target)),
    {.type = LOCK_UNLOCK_BLOCK,
        .pop = uncovered,
        .powerUp = uncovered,
        .booster = uncovered,
        .depth = 0.00025f},
    {.type = LOCK_UNLOCK_BLOCK_OPEN,
        .pop = uncovered,
        .powerUp = uncovered,
        .booster = uncovered,
        .depth = 0.00025f,
        .endShows = false},
    unseen(row(HULA_DOLL, target)),
    row(GROUP_STATIC_BLOCKER_1, target),
    row(GROUP_STATIC_BLOCKER_2, {}),
    row(EXPENDING_BLOCKER, standing),
    unseen(row(BUBBLE_CREATOR, leadsTo(BUBBLE_1, standing))),
    unseen(row(OBJECTIVE_CREATOR, gives(OBJECTIVE, standing))),
    row(REMOVABLE_OBJECTIVE_CREATOR, gives(REMOVABLE_OBJECTIVE, standing)),
    unseen(row(SNAIL_RED, gives(BALL_RED, bare))),
    unseen(row(SNAIL_BLUE, gives(BALL_BLUE, bare))),
    unseen(row(SNAIL_GREEN, gives(BALL_GREEN, bare))),
    unseen(row(SNAIL_YELLOW, gives(BALL_YELLOW, bare))),
    unseen(row(SNAIL_PURPLE, gives(BALL_PURPLE, bare))),
    unseen(row(SNAIL_ORANGE, gives(BALL_ORANGE, bare))),
    row(TREE_STUMP, sends(3, SWIPING_POWERUP_BLOCKER, target)),
    unseen(row(DRUMS, gives(MUSICAL_NOTE_GOAL, target))),
    unseen(row(WATERMELON, sends(2, WATERMELON_HALF, fallingTarget))),
    row(WATERMELON_HALF, fallingTarget),
    row(WATER_SPAWNER_FULL, nut, WATER_SPAWNER_HALF),
    {.type = WATER_SPAWNER_HALF,
        .falls = true,
        .pop = uncovered,
        .powerUp = uncovered,
        .booster = always,
        .goal = EXPENDING_BLOCKER},
    row(ICE_SPAWNER, shaped(Shape::squareUpwards, fallingTarget)),
    row(BUBBLE_SPAWNER, leadsTo(BUBBLE_1, leaves(3, BUBBLE_SPAWNER_GOAL))),
    row(EXTRA_MOVES_SPAWNER, shaped(Shape::square, target)),
    {.type = JEMS_WHEEL_BLOCKER,
        .shape = Shape::square,
        .pop = always,
        .powerUp = always,
        .booster = always,
        .goal = JEMS_WHEEL_BLOCKER_GOAL,
        .leaves = 8},
    {.type = COLOR_8HIT_BLOCKER,
        .shape = Shape::square,
        .pop = always,
        .powerUp = always,
        .booster = always,
        .goal = COLOR_8HIT_JELLY,
        .leaves = 8,
        .leafGoal = COLOR_8HIT_JELLY},

    // Blocks of 2 x 2 cells that lose a leaf with each hit.
    row(MULTI_SLOT_STATIC_BLOCKER_9, leaves(9, MULTI_SLOT_STATIC_OBJECTIVE)),
    sixColors(MULTI_SLOT_STATIC_BLOCKER_RED, colored(leaves(6, MULTI_SLOT_STATIC_COLOR_OBJECTIVE))),
    row(MULTI_TANK_STATIC_BLOCK, leaves(6, MULTI_TANK_STATIC_BLOCK_OBJECTIVE)),  // one leaf of each colour

    // Power-ups.
    row(DIAMOND_5, falling),
    row(DIAMOND_9, falling),
    row(LINE_1_ROCKET_HORZ, falling),
    row(LINE_3_ROCKET_HORZ, falling),
    row(LINE_1_ROCKET_VERT, falling),
    row(LINE_3_ROCKET_VERT, falling),
    row(RECHARGEABLE, falling),

    // Things that goals show and collect; nothing hits them.
    row(PACKAGE_GOAL, {}),
    row(GROUP_STATIC_GOAL, collected),
    row(COLOR_8HIT_JELLY, collected),
    row(OBJECTIVE, {}),
    row(COIN, collected),
    row(MULTI_SLOT_STATIC_COLOR_OBJECTIVE, collected),
    row(MULTI_SLOT_STATIC_OBJECTIVE, collected),
    row(MULTI_TANK_STATIC_BLOCK_OBJECTIVE, collected),
    row(BUBBLE_SPAWNER_GOAL, collected),
    row(LEGENDARY_POINTS, collected),
    row(REMOVABLE_OBJECTIVE, {}),
    row(LOCK_UNLOCK_BLOCK_GOAL, collected),
    row(STATE_GROUP_BLOCKER_GOAL, {}),
    row(JEMS_WHEEL_BLOCKER_GOAL, collected),
    row(HIVE_GOAL, collected),
    row(CRYSTAL_GOAL, collected),
    row(BANANA_GOAL, collected),
    row(HULA_DOLL_GOAL, collected),
    row(CHARGED_TILE_GOAL, collected),
};

constexpr auto placeOfRule = [] {
    std::array<std::uint16_t, pieceTypeCount> places{};  // 0: no row
    for (std::uint16_t place = 0; place < std::size(rules); ++place) {
        const ElementRule& rule = rules[place];
        for (EPieceType type = rule.type; type <= std::max(rule.type, rule.last); type = type + 1) {
            std::uint16_t& known = places[static_cast<std::size_t>(type)];
            if (known) throw "a type has two rows";  // this keeps the program from compiling
            known = static_cast<std::uint16_t>(place + 1);
        }
    }
    return places;
}();

constexpr auto firstStages = [] {
    std::array<EPieceType, pieceTypeCount> before{};
    for (const ElementRule& rule : rules) {
        if (rule.next != UNKNOWN) before[static_cast<std::size_t>(rule.next)] = rule.type;
        for (EPieceType type = rule.type; type <= std::max(rule.type, rule.last); type = type + 1)
            if (rule.stageOf != UNKNOWN) before[static_cast<std::size_t>(type)] = rule.stageOf;
    }
    std::array<EPieceType, pieceTypeCount> first{};
    for (std::size_t type = 0; type < first.size(); ++type) {
        first[type] = static_cast<EPieceType>(type);
        // Keeps the program from compiling when stages lead back to each other.
        while (before[static_cast<std::size_t>(first[type])] != UNKNOWN)
            first[type] = before[static_cast<std::size_t>(first[type])];
    }
    return first;
}();

constexpr ElementRule noRule;

}  // namespace

std::span<const ElementRule> elementRules() { return rules; }

const ElementRule& elementRule(EPieceType type) {
    const auto number = static_cast<std::size_t>(type);
    const std::uint16_t place = number < placeOfRule.size() ? placeOfRule[number] : std::uint16_t{0};
    return place ? rules[place - 1] : noRule;
}

EPieceType firstStage(EPieceType type) {
    const auto number = static_cast<std::size_t>(type);
    return number < firstStages.size() ? firstStages[number] : type;
}

std::span<const Point> furtherCells(Shape shape) {
    static constexpr Point right[] = {{1, 0}};
    static constexpr Point below[] = {{0, 1}};
    static constexpr Point square[] = {{1, 0}, {1, 1}, {0, 1}};
    static constexpr Point upwards[] = {{0, -1}, {1, -1}, {1, 0}};
    switch (shape) {
    case Shape::cell: break;
    case Shape::wide: return right;
    case Shape::tall: return below;
    case Shape::square: return square;
    case Shape::squareUpwards: return upwards;
    }
    return {};
}
