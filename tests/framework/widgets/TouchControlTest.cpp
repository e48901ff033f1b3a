#include "engine/ui/Screen.h"

#include "widgets/TouchControl.h"

#include <gtest/gtest.h>

namespace {

TEST(TouchControl, ASwipeIsFastOrFar) {
    struct {
        float way;  // how far the finger moves to the right, in widths of the screen
        int frames;
        const char* told;
    } const cases[] = {
        {0.2f, 11, "right"},
        {0.2f, 16, "cancelled"},
        {-0.4f, 90, "left"},
        {0.12f, 6, "right"},
        {0.12f, 10, "cancelled"},
        {0, 5, ""},
    };
    for (const auto& [way, frames, told] : cases) {
        Screen screen;
        std::string heard;
        auto& control = screen.scene.create("Swiped").add<TouchControl>();
        control.OnSwipeLeft.connect(control, [&] { heard += "left"; });
        control.OnSwipeRight.connect(control, [&] { heard += "right"; });
        control.OnCancelDrag.connect(control, [&] { heard += "cancelled"; });
        const glm::vec2 from(960, 500), to = from + glm::vec2(1920 * way, 0);
        screen.frame();
        screen.input.press(from);
        screen.frame();
        for (int i = 1; i <= frames; ++i) {
            if (way != 0)
                screen.input.move(glm::mix(from, to, static_cast<float>(i) / static_cast<float>(frames)));
            screen.frame();
        }
        screen.input.release();
        screen.frames(2);
        EXPECT_EQ(heard, told) << way << " in " << frames << " frames";
    }
}

}  // namespace
