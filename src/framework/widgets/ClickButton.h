#pragma once

#include "platform/PressedButtons.h"
#include "ui/Button.h"
#include "widgets/LTAnimation.h"

// The game's own button: gives way under the finger. A ButtonForwarder above it hears of its clicks.
class ClickButton : public Button {
public:
    bool ScaleButton = true;

    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& press) override;

    static constexpr auto record() {
        return fields(fieldsOf<Button>(), field(&ClickButton::ScaleButton, "ScaleButton"));
    }

protected:
    void wake() override;
    void destroy() override { m_click_animation = nullptr; }

private:
    void playTo(const glm::vec3& scale, Seconds duration);

    glm::vec3 m_original_scale{1, 1, 1};
    Ref<LTAnimation> m_click_animation;
    bool m_pressed = false;
};
