#include "widgets/ScreenFitting.h"

#include "input/ScreenKeyboard.h"
#include "scene/Scene.h"
#include "ui/InputField.h"
#include "widgets/LTAnimation.h"

namespace {
const ShownScreen& screenOf(const Component& component) { return component.scene().shared<ShownScreen>(); }
}  // namespace

void SafeAreaPanel::frame() {
    if (m_safeArea != screenOf(*this).safeArea) apply();
}

void SafeAreaPanel::apply() {
    const ShownScreen& screen = screenOf(*this);
    m_safeArea = screen.safeArea;
    const glm::vec2 all(screen.width, screen.height);
    const glm::vec2 min = glm::vec2(m_safeArea.x, m_safeArea.y) / all;
    const glm::vec2 max = min + glm::vec2(m_safeArea.width, m_safeArea.height) / all;
    Anchors anchors = object().anchors();
    if (m_horizontal) {
        anchors.min.x = min.x;
        anchors.max.x = max.x;
    }
    if (m_vertical) {
        anchors.min.y = min.y;
        anchors.max.y = max.y;
    }
    object().setAnchors(anchors);
}

void CustomRatioController::CustomWidthHeightBasedOnRatio() {
    const ShownScreen& screen = screenOf(*this);
    const float part = static_cast<float>(screen.width) / static_cast<float>(screen.height) /
                       (defaultScreenWidth / defaultScreenHeight);
    object().setSizeDelta(part < 1 ? glm::vec2(defaultImageWidth, defaultImageHeight / part)
                                   : glm::vec2(defaultImageWidth * part, defaultImageHeight));
}

void AspectRatio::lateFrame() {
    if (m_width != object().size().x) fit();
}
void AspectRatio::fit() {
    m_width = object().size().x;
    if (side && center) center->setSize({m_width - 2 * side->size().x, center->size().y});
}

void UIOrientationOffset::SetOrientationOffsetData(const glm::vec2& offset, ScreenOrientation orientation) {
    m_offset = offset;
    m_orientationToApplyOffset = orientation;
}
void UIOrientationOffset::follow() {
    const bool applies = m_orientationToApplyOffset == screenOf(*this).orientation;
    if (applies == m_offsetApplied) return;
    object().setAnchoredPosition(object().anchoredPosition() + (applies ? m_offset : -m_offset));
    m_offsetApplied = applies;
}

void GuiPositionAdjuster::wake() {
    if (Dynamic) begin();
}
void GuiPositionAdjuster::begin() {
    m_widget_default_position = {object().anchoredPosition(), object().localPosition().z};
    if (const auto* animation = object().get<LTAnimation>()) m_animation_default_data = animation->value;
    adjust(WidgetUpdateDelta_LandscapeRight, AnimationUpdateDelta_LandscapeRight);
}
void GuiPositionAdjuster::frame() {
    adjust(WidgetUpdateDelta_LandscapeLeft, AnimationUpdateDelta_LandscapeLeft);
    setEnabled(false);
}
void GuiPositionAdjuster::adjust(const glm::vec3& widget, const glm::vec4& animation) {
    if (auto* adjusted = object().get<LTAnimation>(); adjusted && AnimationAdjuster)
        adjusted->value = m_animation_default_data + animation;
    if (!WidgetAjuster || !object().isRectangle()) return;
    const glm::vec3 at = m_widget_default_position + widget;
    object().setLocalPosition({object().localPosition().x, object().localPosition().y, at.z});
    object().setAnchoredPosition(at);
}

float reachBelowKeyboard(const SceneObject& object) {
    const SceneObject* screen = &object;
    while (screen->parent()) screen = screen->parent();
    return -screen->toLocal(object.worldCorners()[0]).y;
}

bool PanelPositionAdjusment::isKeyboardVisible() const {
    return KeyBoard && PanelRectTransform && KeyBoard->isWriting() && scene().shared<ScreenKeyboard>().covers;
}

// Lowers the panel in frame(), before the component of another field can lift it in lateFrame(): both fields
// may lie on the same panel.
void PanelPositionAdjusment::frame() {
    if (m_isKeyboardVisible && !isKeyboardVisible()) lift(0);
}
void PanelPositionAdjusment::lateFrame() {
    constexpr float between = 16;
    if (!m_isKeyboardVisible && isKeyboardVisible())
        lift(std::max(reachBelowKeyboard(KeyBoard->object()) + between, 0.f));
}

void PanelPositionAdjusment::lift(float by) {
    m_isKeyboardVisible = !m_isKeyboardVisible;
    if (!PanelRectTransform) return;
    PanelRectTransform->setAnchoredPosition(
        PanelRectTransform->anchoredPosition() + glm::vec2(0, by - std::exchange(m_lifted, by)));
}
