#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"

#include <cstdint>
#include <span>
#include <string_view>

// Which hits of one kind reach an element. A super colour rocket passes every cover.
enum class Reach : std::uint8_t {
    never,
    uncovered,      // not under a blanket, a pin map or any layer that shields its slot
    noHigherCover,  // for covers: lower ones don't matter
    always,
};

// The cells that an element fills: its own one, and others from there.
enum class Shape : std::uint8_t { cell, wide, tall, square, squareUpwards };
std::span<const Point> furtherCells(Shape shape);  // as distances from its own one

// An element is a row of this table. The hooks of Piece answer from it, so most elements need no class; one that
// behaves differently overrides the hooks concerned and leaves the rest to its row.
struct ElementRule {
    EPieceType type = EPieceType::UNKNOWN;
    // The row is that of all types up to this one: one for each colour.
    EPieceType last = EPieceType::UNKNOWN;

    Shape shape = Shape::cell;
    bool layer = false;  // lies in its slot's layers; otherwise it fills the slot
    int rank = 0;        // orders the layers of a slot, lowest first; a slot has one layer of each rank
    bool falls = false;  // a falling layer goes with the piece below it

    // What a layer does to its slot.
    bool stopsTaps = false;
    bool shields = false;  // the tile below joins no group, and hits don't reach what fills the slot
    bool stopsFalls = false;

    // What a hit does: it leaves `next` in its place, or removes the element when there is none.
    Reach pop = Reach::never;  // a group that pops next to it
    Reach powerUp = Reach::never;
    Reach booster = Reach::never;
    bool ownColor = false;  // answers only to pops of the colour that its type names
    EPieceType next = EPieceType::UNKNOWN;
    // The stage before this one, where it comes about in another way than as `next` of that.
    EPieceType stageOf = EPieceType::UNKNOWN;
    SOUND_EVENTS hitSound = SOUND_EVENTS_EMPTY;    // at every hit
    SOUND_EVENTS stageSound = SOUND_EVENTS_EMPTY;  // when `next` takes its place

    EPieceType goal = EPieceType::UNKNOWN;  // counts as this; as its own type when there is none

    bool neverFrozen = false;  // no ice comes over it; over a piece of several cells neither

    int leaves = 0;  // what it loses one by one, or sends out as it breaks; 0 for one that never ends
    EPieceType leafGoal = EPieceType::UNKNOWN;  // each of them counts as this
    bool leavesBelow = false;                   // for its goal, once nothing is below it
    EPieceType leadsTo = EPieceType::UNKNOWN;   // hits bring this nearer, for players who look ahead

    float depth = 0;                  // moves its object away from the player
    std::string_view birthClip = {};  // its object plays it when it is made
    bool endShows = true;             // else it only flies to its goal, changes, or falls away
};

std::span<const ElementRule> elementRules();
// The row of a type; one with all defaults for a type that has none.
const ElementRule& elementRule(EPieceType type);
// The stage in which an element begins that has come to this one. A level's limits count all of them as that.
EPieceType firstStage(EPieceType type);
