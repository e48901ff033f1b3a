/*
 * Fits a canvas to the screen or its camera, draws the tree of parts below it and finds the object
 * under a press. Drawing and pressing walk the same tree in opposite order, so that what is seen
 * on top is hit first. The outermost canvas decides on camera and place for those below it. Shown
 * canvases are listed once for each scene, together with how far the last popup's still picture
 * had faded in, so that the next popup can go on from there.
 */
#include "ui/Canvas.h"

#include "render/Cuts.h"
#include "render/Visuals.h"
#include "scene/Scene.h"
#include "ui/CanvasGroup.h"

#include <algorithm>

namespace {

constexpr Seconds comesToRest = 0.2;  // how long the fade to the still picture behind a popup takes

struct Canvases {
    std::vector<Canvas*> on;  // all canvases that are shown, in no order
    // How far the picture behind the last popup had faded in when the popup closed. A popup that follows at
    // once goes on from there.
    float rest = 0;
    Seconds restedUntil = 0;

    // Falls evenly to 0 within Still::fades: a rest of 1 counts as 0.5 after half that time.
    [[nodiscard]] float restAt(Seconds now) const {
        return rest * static_cast<float>(std::clamp(1 - (now - restedUntil) / Still::fades, 0.0, 1.0));
    }
};

// At least one point each way, because place() divides by the scale that comes from it.
glm::vec2 screenOf(Scene& scene) { return glm::max(scene.shared<Visuals>().screen, glm::ivec2(1, 1)); }

}  // namespace

// The smaller ratio wins: 1600 x 1200 gives 0.83 and 1.11, so the canvas keeps its 1920 units of
// width and grows to 1440 in height.
float Canvas::pointsPerUnit(const glm::vec2& screen) {
    const glm::vec2 each = screen / designedFor;
    return std::min(each.x, each.y);
}

void Canvas::wake() { place(); }

void Canvas::enable() {
    Renderer::enable();
    scene().shared<Canvases>().on.push_back(this);
    m_still = {.soft = !m_keepsBehind, .shade = m_shade};
    m_shownSince = scene().clock().real();
    // Needs m_shownSince, which therefore is set first.
    beginRest();
    if (m_stillsBehind) scene().shared<Cuts>().enter(*this, true);
    scene().BeforeDrawing.connect(this, &Canvas::place);
    place();
}

void Canvas::disable() {
    scene().BeforeDrawing.disconnect(this, &Canvas::place);
    auto& canvases = scene().shared<Canvases>();
    std::erase(canvases.on, this);
    if (m_stillsBehind) {
        scene().shared<Cuts>().leave(*this);
        // Popups that open after this one read both values in beginRest(). Those that are already
        // open begin their fade again below.
        canvases.rest = stillStrength();
        canvases.restedUntil = scene().clock().real();
        constexpr Seconds moment = 0.05;
        for (Canvas* next : canvases.on)
            // A popup that opened only a moment ago takes the place of this one. Its still picture begins as
            // strong as this one's was.
            if (next->m_shownSince > canvases.restedUntil - moment) next->beginRest();
    }
    Renderer::disable();
}

void Canvas::showThrough(Camera* camera, float distance) {
    m_camera = camera;
    // With the old name left, place() would look up that camera again after a call without one.
    m_cameraName.clear();
    m_distance = distance;
    place();
}

Camera* Canvas::camera() const { return outermost().m_camera.get(); }

const Canvas* Canvas::above() const {
    const SceneObject* parent = object().parent();
    return parent ? parent->getAbove<Canvas>() : nullptr;
}

const Canvas& Canvas::outermost() const {
    const Canvas* result = this;
    while (const Canvas* next = result->above()) result = next;
    return *result;
}

void Canvas::place() {
    // A canvas below another one lies where its object lies; only the outermost is fitted to the
    // screen.
    if (!object().scene() || above()) return;
    // Looked up on each call until it is found, so the camera's object may appear later than the
    // canvas.
    if (!m_camera && !m_cameraName.empty())
        if (const SceneObject* found = scene().find(m_cameraName)) m_camera = found->get<Camera>();
    const glm::vec2 screen = m_camera ? m_camera->size() : screenOf(scene());
    float scale = pointsPerUnit(screen);
    const glm::vec2 size = screen / scale;
    glm::vec3 at(screen / 2.f, 0);
    glm::quat turn(1, 0, 0, 0);
    if (const Camera* camera = m_camera.get()) {
        // From here on the scale is in world units: an orthographic size of 5 on 1080 points makes
        // each point 10 / 1080 of a unit.
        scale *= 2 * camera->orthographicSize() / screen.y;
        turn = camera->object().rotation();
        at = camera->object().position() + turn * glm::vec3(0, 0, m_distance);
    }
    // Only changed values are set, so that things below don't count as moved while the screen rests.
    SceneObject& own = object();
    constexpr Anchors middle;
    if (!own.isRectangle() || own.anchors() != middle) own.setAnchors(middle);
    if (own.pivot() != glm::vec2(0.5f, 0.5f)) own.setPivot({0.5f, 0.5f});
    if (own.sizeDelta() != size) own.setSizeDelta(size);
    // The parent's scale is divided out: below a parent of scale 2 a wanted scale of 1 is set as
    // 0.5. A parent of scale 0 is left out, as nothing can make up for it.
    const float above = own.parent() ? own.parent()->worldScale().x : 1;
    const glm::vec3 wanted(above > 0 ? scale / above : scale);
    if (own.localScale() != wanted) own.setLocalScale(wanted);
    if (own.rotation() != turn) own.setRotation(turn);
    if (own.position() != at) own.setPosition(at);
}

glm::vec3 Canvas::screenToWorld(const glm::vec2& screen) const {
    // The outermost canvas's distance counts, since place() uses no other.
    const Canvas& outer = outermost();
    const Camera* camera = outer.m_camera.get();
    return camera ? camera->screenToWorld({screen, outer.m_distance}) : glm::vec3(screen, 0);
}

glm::vec2 Canvas::worldToScreen(const glm::vec3& world) const {
    const Camera* seenBy = camera();
    return seenBy ? glm::vec2(seenBy->worldToScreen(world)) : glm::vec2(world);
}

glm::vec2 Canvas::screenToLocal(const glm::vec2& screen) const {
    return object().toLocal(screenToWorld(screen));
}

Bounds Canvas::bounds() const {
    Bounds result;
    for (const glm::vec3& corner : object().worldCorners()) result.include(corner);
    return result;
}

bool Canvas::shownBy(const Camera& camera) const { return drawnAlone() && this->camera() == &camera; }
bool Canvas::onTop() const { return !camera(); }

Still* Canvas::still() {
    if (!(m_stillsBehind || m_keepsBehind) || !drawnAlone()) return nullptr;
    // The fade is cut off at exactly 1, so the comparison holds once it is over, unless a group
    // makes the canvas paler.
    m_still.covers = stillStrength() == 1 && partOfScreen() == Camera::Part();
    return &m_still;
}

Camera::Part Canvas::partOfScreen() const {
    const Camera* const camera = this->camera();
    return camera ? camera->part() : Camera::Part();
}

// Moves the start of the fade back: with 0.5 left from the last popup it lies 0.1 s before the
// opening, and stillStrength() begins at 0.1 / 0.2 = 0.5.
void Canvas::beginRest() {
    m_restsSince = m_shownSince - comesToRest * scene().shared<Canvases>().restAt(m_shownSince);
}

// How strongly the still picture behind this canvas is seen. Behind a popup it fades in.
float Canvas::stillStrength() const {
    const auto rest = static_cast<float>((scene().clock().real() - m_restsSince) / comesToRest);
    const auto* group = object().get<CanvasGroup>();
    return (m_still.soft ? std::min(1.f, rest) : 1) * (group ? group->alpha : 1);
}

void Canvas::drawStill(DrawList& list) {
    const float strength = stillStrength();
    const Camera::Part part = partOfScreen();
    // The quad fills the canvas, while its uv pick the camera's part of the picture.
    const glm::vec2 low = object().lowerLeft(), high = low + object().size();
    const auto corner = [&](float x, float y, const glm::vec2& uv) {
        return Vertex{.position = {x, y, 0}, .uv = uv, .colour = vertexColour({1, 1, 1, strength})};
    };
    const std::array vertices{corner(low.x, low.y, part.low),
        corner(low.x, high.y, {part.low.x, part.high.y}), corner(high.x, high.y, part.high),
        corner(high.x, low.y, {part.high.x, part.low.y})};
    list.add({.texture = m_still.picture.get()}, vertices, quadTriangles(1), object().worldMatrix());
}

void Canvas::draw(DrawList& list) {
    if (!drawnAlone()) return;
    Colour tint;
    // drawTree() begins at this object and never meets the groups above it, so their alpha is
    // gathered here: two of 0.5 make 0.25.
    for (const SceneObject* object = this->object().parent(); object; object = object->parent())
        if (const CanvasGroup* group = object->get<CanvasGroup>(); group && group->active())
            tint.a *= group->alpha;
    list.setTint(tint);
    if (still() && m_still.picture) drawStill(list);
    m_parts.clear();  // an exception while drawing may have left some
    drawTree(list, object());
    list.setTint({});
}

// Met while an outer canvas walks its tree: a canvas that is drawn alone refuses, so its whole
// branch is left out there. admits() does the same for presses.
bool Canvas::enter(DrawList& /*list*/) { return !drawnAlone(); }
bool Canvas::admits(const glm::vec3& /*world*/) const { return !drawnAlone(); }

// m_parts serves as a stack: this object's parts lie from `first` to `end`, and the children put
// theirs above. Indices are used because the vector may move as it grows. The parts are left in
// reverse order and only after the children, so what they set up on entering holds for the whole
// branch. If one refuses, nothing here is painted, but those entered before it are still left.
void Canvas::drawTree(DrawList& list, const SceneObject& object) {
    const std::size_t first = m_parts.size();
    bool seen = true;
    for (const auto& component : object.components()) {
        if (component.get() == this || !component->active()) continue;
        auto* part = componentAs<CanvasPart>(*component);
        if (!part) continue;
        seen = part->enter(list);
        if (!seen) break;
        m_parts.push_back(part);
    }
    const std::size_t end = m_parts.size();
    if (seen) {
        for (std::size_t i = first; i < end; ++i) m_parts[i]->paint(list);
        for (const auto& child : object.children())
            if (child->activeSelf()) drawTree(list, *child);
    }
    for (std::size_t i = end; i-- > first;) m_parts[i]->leave(list);
    m_parts.resize(first);
}

SceneObject* Canvas::hit(const glm::vec2& screen) const {
    const Camera* const camera = this->camera();
    const bool reached = visible() && drawnAlone() && (!camera || camera->reaches(screen));
    return reached ? hitBelow(object(), screenToWorld(screen)) : nullptr;
}

SceneObject* Canvas::hitBelow(SceneObject& object, const glm::vec3& world) const {
    bool isHit = false;
    for (const auto& component : object.components()) {
        if (component.get() == this || !component->active()) continue;
        const auto* part = componentAs<CanvasPart>(*component);
        if (!part) continue;
        if (!part->admits(world)) return nullptr;
        // The loop goes on after a hit, because a later part may still refuse the place for the
        // whole branch.
        isHit = isHit || part->isHit(world);
    }
    // The last child is drawn on top and so is asked first; the object itself lies below its
    // children and comes last.
    for (std::size_t i = object.children().size(); i-- > 0;)
        if (SceneObject& child = *object.children()[i]; child.activeSelf())
            if (SceneObject* found = hitBelow(child, world)) return found;
    return isHit ? &object : nullptr;
}

bool Canvas::shieldsWorldAt(Scene& scene, const glm::vec2& screen) {
    return std::ranges::any_of(scene.shared<Canvases>().on, [&](const Canvas* canvas) {
        return canvas->m_shieldsWorld && !canvas->object().destroyed() && canvas->hit(screen);
    });
}

std::vector<Canvas*> Canvas::all(Scene& scene) {
    const Visuals& visuals = scene.shared<Visuals>();
    // Compared from left to right: canvases without a camera lie above all others, then the
    // camera's depth counts, then the place among the visuals, and born() decides between equals.
    const auto place = [&](const Canvas* canvas) {
        const Camera* camera = canvas->camera();
        return std::tuple(!camera, camera ? camera->depth() : 0,
            visuals.placeOf(*canvas, &canvas->outermost(), canvas->outermost().m_distance), canvas->born());
    };
    std::vector<Canvas*> result = scene.shared<Canvases>().on;
    std::erase_if(result, [](const Canvas* canvas) { return canvas->object().destroyed(); });
    std::ranges::sort(result, [&](const Canvas* a, const Canvas* b) { return place(a) > place(b); });
    return result;
}
