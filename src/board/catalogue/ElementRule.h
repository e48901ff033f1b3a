#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"

#include <cstdint>
#include <span>
#include <string_view>

// Says whether hits of one kind reach an element that lies under covers. A super colour rocket passes
// every cover.
enum class Reach : std::uint8_t {
    never,
    uncovered,      // not when a blanket, a pin map or a shielding layer lies over the element
    noHigherCover,  // for covers: not when a higher cover lies over them
    always,
};

// The cells that an element fills, its own one first.
enum class Shape : std::uint8_t { cell, wide, tall, square, squareUpwards };
std::span<const Point> furtherCells(Shape shape);  // the other cells, as distances from its own one

// An element is a row of this table. The hooks of Piece answer from it, so most elements need no class; one
// that behaves differently overrides the hooks concerned and leaves the rest to its row.
struct ElementRule {
    EPieceType type = EPieceType::UNKNOWN;
    // The last type of a row that stands for several types, one for each colour.
    EPieceType last = EPieceType::UNKNOWN;

    Shape shape = Shape::cell;
    bool layer = false;  // lies in its slot's layers; otherwise it fills the slot
    int rank = 0;        // orders the layers of a slot, lowest first; a slot has one layer of each rank
    bool falls = false;  // falls with the tiles; a layer falls with the piece below it

    // What a layer does to its slot.
    bool stopsTaps = false;
    bool shields = false;  // the tile below joins no group, and hits don't reach what fills the slot
    bool stopsFalls = false;

    // What a hit does: it replaces the element with `next`, or removes it when there is no `next`.
    Reach pop = Reach::never;  // hits by a group that pops next to the element
    Reach powerUp = Reach::never;
    Reach booster = Reach::never;
    bool ownColor = false;  // answers only to pops of the colour that its type names
    EPieceType next = EPieceType::UNKNOWN;
    // The stage before this one. Not needed when that stage names this one as its `next`.
    EPieceType stageOf = EPieceType::UNKNOWN;
    SOUND_EVENTS hitSound = SOUND_EVENTS_EMPTY;    // at every hit
    SOUND_EVENTS stageSound = SOUND_EVENTS_EMPTY;  // when `next` takes its place

    // The goal that the element counts for; UNKNOWN: the goal of its own type.
    EPieceType goal = EPieceType::UNKNOWN;

    bool neverFrozen = false;  // no ice comes over this element; pieces of several cells never get any

    // How many things the element loses one by one, or sends out as it breaks. 0: none, or no fixed number.
    int leaves = 0;
    EPieceType leafGoal = EPieceType::UNKNOWN;  // the type that each of these things counts as
    bool leavesBelow = false;                   // leaves for its goal once nothing is below it
    // A goal that hits on the element bring nearer, though the element itself doesn't count for it.
    EPieceType leadsTo = EPieceType::UNKNOWN;

    float depth = 0;                  // moves its object away from the player
    std::string_view birthClip = {};  // an animation that its object plays when it is made
    // Whether its end is shown by an effect of its own. Otherwise it only flies to its goal, changes, or
    // falls away.
    bool endShows = true;
};

std::span<const ElementRule> elementRules();
// The row of a type. A type without a row gets one with all defaults.
const ElementRule& elementRule(EPieceType type);
// The stage in which an element begins. A level's limits count all its later stages as that one.
EPieceType firstStage(EPieceType type);
