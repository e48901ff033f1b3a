#pragma once

#include "widgets/ClickButton.h"
#include "widgets/LocalizationTextComponent.h"

#include <map>

class LayoutElement;

// Components that stand beside texts.

// For a text with a number that changes: gives it the width of a sample from its template, so that what lies
// beside it doesn't jump with every digit.
class TextLayoutElementCorrector : public Component {
public:
    RECORD(TextLayoutElementCorrector, m_text, m_layoutElement, formats)

protected:
    void start() override;
    void frame() override;

private:
    Ref<LocalizationTextComponent> m_text;
    Ref<LayoutElement> m_layoutElement;
    std::vector<std::string> formats;  // the samples, one for each length of the text
    std::size_t m_length = 0;
    float m_defaultWidth = 0;
    std::map<std::size_t, float> m_formatLength;
};

// An area without a picture that lies over a button and clicks it. In its first moment it does nothing, and
// it can destroy itself after a while.
class Touchable : public Text {
public:
    float SelfDestructDelay = 0;  // seconds; 0: never
    Ref<class ClickButton> Button;
    void ClickButton();

    static constexpr auto record() {
        return fields(fieldsOf<Text>(), field(&Touchable::SelfDestructDelay, "SelfDestructDelay"),
            field(&Touchable::Button, "Button"));
    }
    static constexpr auto methods() { return std::tuple{method("ClickButton", &Touchable::ClickButton)}; }

protected:
    void wake() override;
    void frame() override;

private:
    float m_locked = 0.5f, m_left = 0;
};

// How the island's buttons glow from time to time: how long a glow lasts, and how long it is until the
// next one.
class GlowParameters : public Component {
public:
    float AnimationLength = 0, NextAnimationTime = 0;
    RECORD(GlowParameters, AnimationLength, NextAnimationTime)
};

// Shows its object's place in the world to somebody who inspects a template while it runs.
class GlobalPosition : public Component {
public:
    glm::vec3 trans{0, 0, 0};
    RECORD(GlobalPosition, trans)

protected:
    void frame() override;
};

namespace UIExtensionMethods {
// The distance from a text's anchor to the end of its line, where a caret stands.
int CalculateEndOTextPosition(const Text& text);
}  // namespace UIExtensionMethods
