#pragma once

// Whether a keyboard covers the lower half of the screen while somebody writes:
// `scene.shared<ScreenKeyboard>()`.
struct ScreenKeyboard {
    ScreenKeyboard();
    bool covers;
    // Whether the player has put the keyboard away while it was asked for. Phones let him do that by their
    // back gesture, of which nobody else hears.
    [[nodiscard]] static bool wasPutAway();
};
