#pragma once

#include <string_view>

// Whether somebody works with a hammer or a shovel in this clip.
[[nodiscard]] constexpr bool takesATool(std::string_view clip) { return clip == "Build" || clip == "Dig"; }

// Whether the hammer or shovel of somebody who works passes before the face or the body of somebody else.
// Both distances are those in the picture, in units of the world: `aside` is how far the other one stands on
// the side to which the worker is turned, `above` how much higher he is seen. Whoever is seen lower stands
// nearer to the viewer, and the tool passes behind him.
[[nodiscard]] constexpr bool toolStrikes(float aside, float above) {
    return aside > -0.1f && aside < 1.25f && above > -0.01f && above < 1.1f;
}
