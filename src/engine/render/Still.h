#pragma once

#include "render/Texture.h"
#include "scene/Values.h"
#include "time/Clock.h"

#include <memory>

// What lies behind a popup: one small, soft picture, made when the popup first shows. As soon as it
// covers the screen, nothing behind it is drawn any more. Things that never change are kept in the
// same way, but sharp.
struct Still {
    bool soft = true;
    std::shared_ptr<Texture> picture;  // none: the painter makes one
    bool coloured = false;             // false as long as nobody has looked at it
    glm::ivec2 screen{0, 0};           // the screen that it was made for
    bool covers = false;
    // Lies over a soft picture, lightest in the middle, where what matters lies.
    Colour shade{0, 0, 0, 0};

    static constexpr int smaller = 6;       // so many times smaller than the screen
    static constexpr Seconds fades = 0.15;  // so long a popup that has closed is still seen
    static Picture softened(Picture picture);
    static Picture shaded(Picture picture, const Colour& shade);
};
