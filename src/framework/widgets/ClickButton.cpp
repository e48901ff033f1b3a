#include "widgets/ClickButton.h"

#include "scene/Scene.h"

void ClickButton::wake() { m_original_scale = object().localScale(); }

void ClickButton::pointerDown(const PressEvent& press) {
    if (!interactable() || press.finger == Input::rightButton) return;
    m_pressed = true;
    if (ScaleButton) {
        if (!m_click_animation) {
            auto& animation = object().add<LTAnimation>();
            animation.id = object().name() + "_click_animation";
            animation.animationType = LTAnimationType::Scale;
            animation.flags = {LTAnimation::uniform};
            m_click_animation = animation;
        }
        m_click_animation->initialValue = glm::vec4(m_original_scale, 0);
        m_click_animation->rewind();  // a quick second press begins anew
        playTo(m_original_scale - 0.1f, 0.1);
    }
    Button::pointerDown(press);
}

void ClickButton::pointerUp(const PressEvent& press) {
    if (!m_pressed) return;
    m_pressed = false;
    if (ScaleButton && m_click_animation) {
        m_click_animation->initialValue = glm::vec4(object().localScale(), 0);
        playTo(m_original_scale, 0.05);
    }
    scene().shared<PressedButtons>().OnPressed("/" + object().path());
    Button::pointerUp(press);
}

void ClickButton::playTo(const glm::vec3& scale, Seconds duration) {
    m_click_animation->value = glm::vec4(scale, 0);
    m_click_animation->duration = static_cast<float>(duration);
    m_click_animation->play();
}
