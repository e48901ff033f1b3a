/*
 * Small behaviours that work independently of one another. Some act once, at wake or start, others
 * count time or compare states in each frame. Those that need a neighbour, such as a button,
 * toggle or scroll view, look it up on their own object and do without when it is missing.
 */
#include "widgets/SmallComponents.h"

#include "content/CanvasSetup.h"
#include "platform/AudioSource.h"
#include "render/Visuals.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"
#include "ui/Layout.h"
#include "ui/ScrollView.h"
#include "ui/Toggle.h"
#include "widgets/ClickButton.h"

#include <glm/geometric.hpp>

namespace {
float frameTime(const Component& component) { return static_cast<float>(component.scene().clock().frame()); }
}  // namespace

void TemplateSpawner::wake() {
    if (m_template) {
        SceneObject& copy = scene().instantiate(*m_template);
        copy.setPosition(object().position());
        copy.setRotation(object().rotation());
        copy.setParent(object().parent());
    }
    // The spawner's object goes even if no template is set. Its scale is not passed on to the
    // copy.
    object().destroy();
}

void Destroyable::DestroyMe() {
    // The listener is called before the object is destroyed, and just on this path: a removal by
    // other means doesn't reach it, unlike with OnDestroyController.
    if (OnDestroyCallback) OnDestroyCallback();
    object().destroy();
}
void DestroyAnimEnd::AnimationEvent_End() { object().destroy(); }

void DelayedSelfDestroyedObject::frame() {
    m_delay_time += frameTime(*this);
    if (m_delay_time > DestroyDelay) object().destroy();
}
void ParticlesKill::start() { object().destroyAfter(killAfterSeconds); }

void LastActivePosition::remember() {
    m_lastPosition = object().position();
    // x and y come from the anchored position, z from the local one.
    m_lastAnchored = {object().anchoredPosition(), object().localPosition().z};
}

void DelayedButtonActive::wake() {
    m_runningDelayedTime = delayedTime;
    if (auto* button = object().get<ClickButton>()) button->setInteractable(false);
}
void DelayedButtonActive::frame() {
    m_runningDelayedTime -= frameTime(*this);
    if (m_runningDelayedTime > 0) return;
    if (auto* button = object().get<ClickButton>()) button->setInteractable(true);
    // Without this, the button would be switched on again in each frame, against other code that
    // turns it off.
    setEnabled(false);
}

void SlidingKnob::frame() {
    constexpr float quickness = 20;  // part of the remaining way that the knob covers, per second
    // A frame of 0.02 seconds covers 0.4 of the remaining way. From 0.05 seconds on it would be 1
    // or more, and the limit keeps the knob from overshooting.
    slide(std::min(1.f, quickness * frameTime(*this)));
}
void SlidingKnob::slide(float part) {
    const auto* toggle = object().get<Toggle>();
    if (!toggle || !m_knob) return;
    const glm::vec2 at = m_knob->anchoredPosition();
    const float goal = toggle->isOn() ? m_way : -m_way;
    // Covering a part of the rest never quite reaches the goal, so the last half unit is skipped.
    // With a way of 30 and a part of 0.4, the knob goes from -30 to -6 in its first step.
    if (at.x != goal)
        m_knob->setAnchoredPosition(
            {std::abs(goal - at.x) < 0.5f ? goal : at.x + (goal - at.x) * part, at.y});
}

void ScrollContentController::frame() {
    auto* view = object().get<ScrollView>();
    if (!view || !view->content()) return;
    const glm::vec2 content = view->content()->size(), room = view->viewport().size();
    const bool moves = (view->vertical && content.y > room.y) || (view->horizontal && content.x > room.x);
    // Resets the place just once, on the change from movable to fixed, because the view is
    // disabled right after.
    if (!moves && view->enabled())
        view->setNormalisedPosition({0, 1});  // the list may have been longer, and scrolled
    view->setEnabled(moves);
}
void ScrollToTopItem::frame() {
    // Acts in the first frame alone. The flag is set even if there is no scroll view.
    if (std::exchange(m_scrolled_down, true)) return;
    auto* view = object().get<ScrollView>();
    if (!view || !view->content()) return;
    // The layout comes first, because the scroll position is relative to the content's size.
    if (auto* layout = view->content()->get<LayoutGroup>()) layout->layOutNow();
    view->setNormalisedPosition({0, 1});
}

DynamicUniqueElement* DynamicUniqueElementGroupHolder::FindDynamicUniqueElementByUniqueID(
    std::uint32_t id) const {
    // Searches all objects below at each call. If a number occurs twice, the first one found wins.
    for (DynamicUniqueElement* element : object().getAllBelow<DynamicUniqueElement>())
        if (element->UniqueID == id) return element;
    return nullptr;
}

void CanvasSortingGroup::start() {
    Canvas* canvas = object().get<Canvas>();
    if (!canvas) return;
    canvas->setSorting(GroupName, canvas->order());
    canvas->setDistance(1);
}
void CanvasParticleCamera::wake() { SetCanvasRenderCamera(object()); }

void ScaleToAudioController::wake() {
    m_source = object().get<AudioSource>();
    if (m_source) m_source->waitForPlay();
}
void ScaleToAudioController::start() { m_lastScale = glm::length(object().localScale()); }
void ScaleToAudioController::frame() {
    const float scale = glm::length(object().localScale());
    // The frame that starts the sound leaves m_lastScale alone; it catches up while the sound
    // plays. An object that still grows when the sound has ended starts it again.
    if (m_source && scale > m_lastScale && !m_source->playing())
        m_source->Play();
    else
        m_lastScale = scale;
}

int RendererExtensions::CountCornersVisibleFrom(const SceneObject& rectangle, const Camera& camera) {
    const glm::vec2 screen = rectangle.scene()->shared<Visuals>().screen;
    int count = 0;
    for (const glm::vec3& corner : rectangle.worldCorners()) {
        const glm::vec2 at = camera.worldToScreen(corner);
        // Points on the edge count, so a rectangle that fills the screen exactly gives 4.
        count += at.x >= 0 && at.y >= 0 && at.x <= screen.x && at.y <= screen.y;
    }
    return count;
}
