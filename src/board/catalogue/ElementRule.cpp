#include "catalogue/ElementRule.h"

#include <array>

using enum EPieceType;
using enum Reach;

namespace {

constexpr ElementRule rules[] = {
    // Covers. Cages hold their tile in place and let nothing fall through; ice travels with its tile.
    {.type = CAGE,
        .layer = true,
        .rank = 4,
        .stopsTaps = true,
        .shields = true,
        .stopsFalls = true,
        .pop = noHigherCover,
        .powerUp = always,
        .booster = always,
        .hitSound = SOUND_EVENTS_CAGE_SOUND,
        .depth = 0.79f},
    {.type = CAGE_FLIPPED,
        .layer = true,
        .rank = 4,
        .stopsTaps = true,
        .shields = true,
        .stopsFalls = true,
        .pop = noHigherCover,
        .powerUp = always,
        .booster = always,
        .hitSound = SOUND_EVENTS_CAGE_SOUND,
        .depth = 0.79f},
    {.type = DOUBLE_CAGE,
        .layer = true,
        .rank = 4,
        .stopsTaps = true,
        .shields = true,
        .stopsFalls = true,
        .pop = noHigherCover,
        .powerUp = always,
        .booster = always,
        .next = CAGE,
        .hitSound = SOUND_EVENTS_CAGE_SOUND,
        .depth = 0.79f},
    {.type = TRIPPLE_CAGE,
        .layer = true,
        .rank = 4,
        .stopsTaps = true,
        .shields = true,
        .stopsFalls = true,
        .pop = noHigherCover,
        .powerUp = always,
        .booster = always,
        .next = DOUBLE_CAGE,
        .hitSound = SOUND_EVENTS_CAGE_SOUND,
        .depth = 0.79f},
    {.type = ICE,
        .layer = true,
        .rank = 4,
        .falls = true,
        .stopsTaps = true,
        .shields = true,
        .pop = noHigherCover,
        .powerUp = always,
        .booster = always,
        .depth = 0.7941f},
    {.type = ICE_2_HIT,
        .layer = true,
        .rank = 4,
        .falls = true,
        .stopsTaps = true,
        .shields = true,
        .pop = noHigherCover,
        .powerUp = always,
        .booster = always,
        .next = ICE,
        .depth = 0.7941f},
    {.type = COBWEB,
        .layer = true,
        .rank = 10,
        .stopsTaps = true,
        .shields = true,
        .powerUp = always,
        .booster = always},
    {.type = BUBBLE_1, .layer = true, .rank = 100},
    {.type = BUBBLE_2, .layer = true, .rank = 100, .next = BUBBLE_1},
    {.type = BUBBLE_3, .layer = true, .rank = 100, .next = BUBBLE_2},
    {.type = CRYSTAL_RED, .rank = 12},
    {.type = CRYSTAL_BLUE, .rank = 12},
    {.type = CRYSTAL_GREEN, .rank = 12},
    {.type = CRYSTAL_YELLOW, .rank = 12},
    {.type = CRYSTAL_PURPLE, .rank = 12},
    {.type = CRYSTAL_ORANGE, .rank = 12},
    {.type = SEASHELL, .rank = 2},
    {.type = CRAB, .rank = 1},

    // Blockers that fall like tiles.
    {.type = ACORN_1, .falls = true, .pop = uncovered, .powerUp = uncovered, .booster = always},
    {.type = ACORN_2,
        .falls = true,
        .pop = uncovered,
        .powerUp = uncovered,
        .booster = always,
        .next = ACORN_1},
    {.type = PINAPPLE, .falls = true, .pop = uncovered, .powerUp = uncovered, .booster = always},
    {.type = SNAKE, .falls = true, .pop = uncovered, .powerUp = uncovered, .booster = always},

    {.type = LOCK_UNLOCK_BLOCK, .depth = 0.00025f},
    {.type = LOCK_UNLOCK_BLOCK_OPEN, .depth = 0.00025f},
};

constexpr auto placeOfRule = [] {
    std::array<std::uint16_t, 630> places{};  // 0: no row
    for (std::uint16_t place = 0; place < std::size(rules); ++place)
        places[static_cast<std::size_t>(rules[place].type)] = static_cast<std::uint16_t>(place + 1);
    return places;
}();

constexpr ElementRule noRule;

}  // namespace

const ElementRule& elementRule(EPieceType type) {
    const auto number = static_cast<std::size_t>(type);
    const std::uint16_t place = number < placeOfRule.size() ? placeOfRule[number] : std::uint16_t{0};
    return place ? rules[place - 1] : noRule;
}
