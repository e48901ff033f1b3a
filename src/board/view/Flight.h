#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/ViewTypes.h"

// How a new piece comes to its cell. The piece is out of sight until it has landed, and what it
// replaces goes only then.
struct Flight {
    Vec2 from;  // in cells, with fractions between two of them
    float after = 0;
    float over = 1;                           // from its start to its landing
    float speed = 0;                          // cells in a second; above 0 it decides `over`
    ExtraItem look = ExtraItem::NONE;         // what flies; none: the piece's own picture
    ExtraItem landing = ExtraItem::NONE;      // an effect where it comes down
    float bounces = 0;                        // above 0 it leaps, and spends the last seconds on the ground
    SOUND_EVENTS sound = SOUND_EVENTS_EMPTY;  // as it starts
    ExtraItem wears = ExtraItem::NONE;        // stays on the piece from then on
    std::string_view clip = {};               // plays on the piece when it has landed
};
