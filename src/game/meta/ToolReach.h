#pragma once

// Whether the hammer or shovel of somebody who works passes before the face or the body of somebody else.
// Both distances are those in the picture, in units of the world: `aside` is how far the other one stands on
// the side to which the worker is turned, `above` how much higher he is seen. Whoever is seen lower stands
// nearer to the viewer, and the tool passes behind him.
[[nodiscard]] constexpr bool toolStrikes(float aside, float above) {
    return aside > -0.1f && aside < 1.25f && above > -0.01f && above < 1.1f;
}
