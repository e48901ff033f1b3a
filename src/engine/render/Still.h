#pragma once

#include "render/Texture.h"
#include "scene/Values.h"
#include "time/Clock.h"

#include <memory>

// A picture of all that lies behind a popup, small and soft. It is made when the popup
// first shows. Once it covers the screen, nothing behind it is drawn any more. Things
// that never change are kept in the same way, but sharp.
struct Still {
    bool soft = true;
    std::shared_ptr<Texture> picture;  // none: the painter makes one
    bool coloured = false;             // false until it was drawn with its colours
    glm::ivec2 screen{0, 0};           // size of the screen for which it was made
    bool covers = false;
    // The colour that is laid over a soft picture. It is lightest in the middle, where the popup is.
    Colour shade{0, 0, 0, 0};

    static constexpr int smaller = 6;       // a soft picture is this many times smaller than the screen
    static constexpr Seconds fades = 0.15;  // how long a popup that has closed fades
    static Picture softened(Picture picture);
    static Picture shaded(Picture picture, const Colour& shade);
};
