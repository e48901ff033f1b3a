#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"
#include "scene/Template.h"

#include <glm/vec3.hpp>

class AudioSource;
class Camera;

// Small things that templates let their objects do by themselves.

// ---- Beginning and end --------------------------------------------------------------------------

// Puts a copy of a template in the place of its object.
class TemplateSpawner : public Component {
public:
    static constexpr auto record() { return fields(field(&TemplateSpawner::m_template, "template")); }

protected:
    void wake() override;

private:
    Asset<Template> m_template;
};

// Tells one listener that its object is gone, for whatever reason.
class OnDestroyController : public Component {
public:
    std::function<void()> OnDestroyCallback;
    void SetOnDestroy(std::function<void()> callback) { OnDestroyCallback = std::move(callback); }

protected:
    void destroy() override {
        if (OnDestroyCallback) OnDestroyCallback();
    }
};

// Removes its object when a button or a mark in a clip says so.
class Destroyable : public Component {
public:
    std::function<void()> OnDestroyCallback;
    void DestroyMe();
    static constexpr auto methods() { return std::tuple{method("DestroyMe", &Destroyable::DestroyMe)}; }
};
class DestroyAnimEnd : public Component {
public:
    void AnimationEvent_End();
    static constexpr auto methods() {
        return std::tuple{method("AnimationEvent_End", &DestroyAnimEnd::AnimationEvent_End)};
    }
};

// Removes its object after a while. The time counts from its start, so not while it is hidden.
class DelayedSelfDestroyedObject : public Component {
public:
    float DestroyDelay = 1;
    RECORD(DelayedSelfDestroyedObject, DestroyDelay)

protected:
    void frame() override;

private:
    float m_delay_time = 0;
};
class ParticlesKill : public Component {
public:
    float killAfterSeconds = 1;
    RECORD(ParticlesKill, killAfterSeconds)

protected:
    void start() override;
};

// ---- Hidden and shown ---------------------------------------------------------------------------

class ActiveCallback : public Component {
public:
    Event<ActiveCallback&> OnObjectEnable, OnObjectDisable;

protected:
    void enable() override { OnObjectEnable(*this); }
    void disable() override { OnObjectDisable(*this); }
};

// Remembers where its object was when it was last shown or hidden, so that rewards can fly there while it
// is hidden.
class LastActivePosition : public Component {
public:
    [[nodiscard]] const glm::vec3& LastPosition() const { return m_lastPosition; }  // in the world
    [[nodiscard]] const glm::vec3& LastAnchoredPosition3D() const { return m_lastAnchored; }

protected:
    void enable() override { remember(); }
    void disable() override { remember(); }

private:
    void remember();
    glm::vec3 m_lastPosition{0, 0, 0}, m_lastAnchored{0, 0, 0};
};

// Keeps the button beside it off for the first moment.
class DelayedButtonActive : public Component {
public:
    float delayedTime = 0.5f;
    RECORD(DelayedButtonActive, delayedTime)

protected:
    void wake() override;
    void frame() override;

private:
    float m_runningDelayedTime = 0;
};

// Slides a knob to the side that the toggle beside it stands for.
class SlidingKnob : public Component {
public:
    static constexpr auto record() {
        return fields(field(&SlidingKnob::m_knob, "knob"), field(&SlidingKnob::m_way, "way"));
    }

protected:
    void start() override { slide(1); }
    void frame() override;

private:
    void slide(float part);
    Ref<SceneObject> m_knob;
    float m_way = 0;  // from the middle to either side
};

// ---- Lists --------------------------------------------------------------------------------------

// Keeps a list from being dragged while all of it is in sight.
class ScrollContentController : public Component {
protected:
    void frame() override;
};
// Makes a list begin at its top, however it was filled.
class ScrollToTopItem : public Component {
protected:
    void frame() override;

private:
    bool m_scrolled_down = false;
};

// ---- Found by number ----------------------------------------------------------------------------

// A part that code finds by its number, wherever it lies in a template.
class DynamicUniqueElement : public Component {
public:
    std::uint32_t UniqueID = 0;  // 0: none
    RECORD(DynamicUniqueElement, UniqueID)
};
class DynamicUniqueElementGroupHolder : public Component {
public:
    [[nodiscard]] DynamicUniqueElement* FindDynamicUniqueElementByUniqueID(std::uint32_t id) const;
};

// ---- Canvases and sounds ------------------------------------------------------------------------

class CanvasSortingGroup : public Component {
public:
    std::string GroupName = "Default";  // the sorting layer
    RECORD(CanvasSortingGroup, GroupName)

protected:
    void start() override;
};
// Shows its canvas on top of everything.
class CanvasParticleCamera : public Component {
protected:
    void wake() override;
};

// Plays its sound whenever its object begins to grow.
class ScaleToAudioController : public Component {
protected:
    void wake() override;
    void start() override;
    void frame() override;

private:
    Ref<AudioSource> m_source;
    float m_lastScale = 0;
};

// Whether a camera sees a rectangle on the screen, in part or as a whole.
namespace RendererExtensions {
int CountCornersVisibleFrom(const SceneObject& rectangle, const Camera& camera);
inline bool IsFullyVisibleFrom(const SceneObject& rectangle, const Camera& camera) {
    return CountCornersVisibleFrom(rectangle, camera) == 4;
}
inline bool IsVisibleFrom(const SceneObject& rectangle, const Camera& camera) {
    return CountCornersVisibleFrom(rectangle, camera) > 0;
}
}  // namespace RendererExtensions
