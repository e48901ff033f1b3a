#pragma once

#include "device/Device.h"
#include "scene/ComponentType.h"
#include "scene/Placed.h"

#include <glm/vec4.hpp>

class InputField;
class LTAnimation;

// Components that fit rectangles to screens of other shapes: notches, long phones, tablets, a keyboard that
// covers half of the screen.

// Fills the part of the screen that is free of notches and round corners.
class SafeAreaPanel : public Component {
public:
    RECORD(SafeAreaPanel, m_horizontal, m_vertical)

protected:
    void wake() override { apply(); }
    void frame() override;

private:
    void apply();
    bool m_horizontal = true, m_vertical = true;
    ScreenArea m_safeArea;
};

// Stretches a picture in one direction, so that it fits a screen of another shape than the one it was
// drawn for.
class CustomRatioController : public Component {
public:
    float defaultScreenWidth = 1920, defaultScreenHeight = 1080;
    float defaultImageWidth = 800, defaultImageHeight = 450;
    void CustomWidthHeightBasedOnRatio();

    RECORD(
        CustomRatioController, defaultScreenWidth, defaultScreenHeight, defaultImageWidth, defaultImageHeight)

protected:
    void start() override { CustomWidthHeightBasedOnRatio(); }
};

// Gives the picture in the middle the width that the two at its sides leave free.
class AspectRatio : public Component {
public:
    RECORD(AspectRatio, side, center)

protected:
    void start() override { fit(); }
    void lateFrame() override;

private:
    void fit();
    Ref<SceneObject> side, center;
    float m_width = 0;
};

// Moves its object aside while the device is held in one orientation. Code adds the component and sets the
// orientation and the offset.
class UIOrientationOffset : public Component {
public:
    void SetOrientationOffsetData(const glm::vec2& offset, ScreenOrientation orientation);

protected:
    void start() override { follow(); }
    void frame() override { follow(); }

private:
    void follow();
    glm::vec2 m_offset{0, 0};
    std::optional<ScreenOrientation> m_orientationToApplyOffset;  // none: it hasn't been set yet
    bool m_offsetApplied = false;
};

// Moves its object, and the end of its animation, by offsets from the template. Those called `LandscapeRight`
// hold until the first frame, those called `LandscapeLeft` from then on. With `Dynamic`, the second ones are
// added to the first ones.
class GuiPositionAdjuster : public Component {
public:
    RECORD(GuiPositionAdjuster, Dynamic, AnimationAdjuster, WidgetAjuster, WidgetUpdateDelta_LandscapeLeft,
        WidgetUpdateDelta_LandscapeRight, AnimationUpdateDelta_LandscapeLeft,
        AnimationUpdateDelta_LandscapeRight)

protected:
    void wake() override;
    void start() override { begin(); }
    void frame() override;

private:
    void begin();
    void adjust(const glm::vec3& widget, const glm::vec4& animation);
    bool Dynamic = false, AnimationAdjuster = false, WidgetAjuster = false;
    glm::vec3 WidgetUpdateDelta_LandscapeLeft{0, 0, 0}, WidgetUpdateDelta_LandscapeRight{0, 0, 0};
    glm::vec4 AnimationUpdateDelta_LandscapeLeft{0, 0, 0, 0}, AnimationUpdateDelta_LandscapeRight{0, 0, 0, 0};
    glm::vec3 m_widget_default_position{0, 0, 0};
    glm::vec4 m_animation_default_data{0, 0, 0, 0};
};

// How far the object reaches below the upper edge of a keyboard, which takes the lower half of the
// screen. Negative: the object lies above it.
[[nodiscard]] float reachBelowKeyboard(const SceneObject& object);

// Lifts a panel so far that one of its fields lies above a keyboard that covers the screen. Each field has
// its own component.
class PanelPositionAdjusment : public Component {
public:
    RECORD(PanelPositionAdjusment, KeyBoard, PanelRectTransform)

protected:
    void frame() override;
    void lateFrame() override;

private:
    [[nodiscard]] bool isKeyboardVisible() const;
    void lift(float by);
    Ref<InputField> KeyBoard;
    Ref<SceneObject> PanelRectTransform;
    float m_lifted = 0;
    bool m_isKeyboardVisible = false;
};
