#pragma once

// Whether a keyboard comes up over the lower half of the screen when something is written: `scene.shared<ScreenKeyboard>()`.
struct ScreenKeyboard {
    ScreenKeyboard();
    bool covers;
};
