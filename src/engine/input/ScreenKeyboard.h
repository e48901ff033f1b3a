#pragma once

// Whether a keyboard covers the lower half of the screen while somebody writes:
// `scene.shared<ScreenKeyboard>()`.
struct ScreenKeyboard {
    ScreenKeyboard();
    bool covers;
};
