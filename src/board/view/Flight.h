#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/ViewTypes.h"

// How a new piece gets to its cell. The piece is hidden until it has landed, and the piece that it replaces
// disappears only then.
struct Flight {
    Vec2 from;  // a place in cells; fractions are between two cells
    float after = 0;
    float over = 1;                       // seconds from the start to the landing
    float speed = 0;                      // in cells a second; above 0 it decides `over`
    ExtraItem look = ExtraItem::NONE;     // the thing that flies; NONE: the piece's own picture
    ExtraItem landing = ExtraItem::NONE;  // an effect at the landing
    float bounces = 0;                    // the last seconds of `over`, in which the piece bounces; 0: none
    SOUND_EVENTS sound = SOUND_EVENTS_EMPTY;  // played at the start
    ExtraItem wears = ExtraItem::NONE;        // a thing that stays on the piece after the landing
    std::string_view clip = {};               // an animation that the piece plays after the landing
};
