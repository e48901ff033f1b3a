#include "board_view/DrawnObjects.h"

#include "Board.h"
#include "base/Log.h"
#include "board_view/ConveyorCell.h"
#include "clips/Animation.h"
#include "platform/AudioSource.h"
#include "platform/SoundsProvider.h"
#include "render/MeshRenderer.h"
#include "render/SpriteRenderer.h"
#include "render/Visuals.h"
#include "scene/Motion.h"

#include <algorithm>

namespace {

template <class Kind>
void setVisible(SceneObject* object, bool visible, SceneObject::Which which) {
    if (!object) return;
    for (Kind* renderer : object->getAllBelow<Kind>(which)) renderer->setVisible(visible);
}

constexpr float oneNearer = -1;

}  // namespace

DrawnObjects::DrawnObjects(ILevelManager& manager, const BoardSurroundings& around)
    : HeadlessView(manager, around.drawer.scene()->tweens(), around.drawer.scene()->clock()),
      m_around(around) {}

void DrawnObjects::Init(int width, int height) {
    m_drawParams = {
        static_cast<float>(width), static_cast<float>(height), m_around.cellSize.x, m_around.cellSize.y};
}

void DrawnObjects::shiftBoard(float x, float y) {
    const glm::vec2 shift = m_around.target + glm::vec2(x, y) * m_around.cellSize;
    for (const auto& child : m_around.drawer.children())
        child->setPosition(child->position() + glm::vec3(shift, 0));
    m_drawParams.m_offset = m_drawParams.m_offset + Vec2{shift.x, shift.y};
}

// ---- Handles ------------------------------------------------------------------------------------

SceneObject* DrawnObjects::find(ViewObject handle) const {
    return handle ? m_objects[handle.id - 1].get() : nullptr;
}

ViewObject DrawnObjects::remember(SceneObject& object) {
    m_objects.emplace_back(object);
    return {static_cast<std::uint32_t>(m_objects.size())};
}

SceneObject* DrawnObjects::take(ViewObject& handle) {
    SceneObject* const object = find(handle);
    handle = {};
    return object;
}

ViewObject DrawnObjects::alloc(const Template& original, std::string_view name, const glm::vec3& at) {
    SceneObject& object = scene().instantiate(original, &m_around.items);
    object.setName(std::string(name));
    object.setPosition(at);
    object.setLocalScale(object.localScale() * glm::vec3(m_around.objectScale, 1));
    return remember(object);
}

ViewObject DrawnObjects::objAlloc(EPieceType type, float x, float y) {
    return alloc(m_around.templates.getObjectByPieceType(type), enumName(type), placeOf(x, y, 0));
}

ViewObject DrawnObjects::objAlloc(ExtraItem item, float x, float y, float z) {
    return alloc(m_around.templates.getExtraObjectByType(item), enumName(item), placeOf(x, y, z));
}

void DrawnObjects::objHideAndDealloc(ViewObject& handle, bool sound) {
    SceneObject* const object = take(handle);
    if (!object) return;
    if (sound) playOnDestroySound(*object);
    object->destroy();
}

ViewObject DrawnObjects::takeLeaf(ViewObject block, int leaf) {
    const SceneObject* const object = find(block);
    SceneObject* const taken = object ? object->find(fmt::format("Leaf{}", leaf)) : nullptr;
    if (!taken) return {};
    taken->setParent(&m_around.items);
    return remember(*taken);
}

SceneObject& DrawnObjects::make(const Template& original, const glm::vec3& at, Seconds lasts) {
    SceneObject& object = scene().instantiate(original, &m_around.items);
    object.setPosition(at);
    object.setLocalScale(object.localScale() * m_around.effectScale);
    object.destroyAfter(lasts);
    return object;
}

SceneObject& DrawnObjects::makeBelow(SceneObject& parent, const Template& original, const glm::vec3& local) {
    SceneObject& object = scene().instantiate(original, &parent);
    object.setLocalPosition(local);
    return object;
}

// ---- Icons --------------------------------------------------------------------------------------

ViewObject DrawnObjects::CreateIconForBallPiece(IconType icon, ViewObject tile) {
    constexpr glm::vec3 onTile{0, 0, -0.001f};
    SceneObject* const below = find(tile);
    const Template* const original = m_around.templates.getIcon(icon);
    if (!below || !original) return {};
    SceneObject& object = makeBelow(*below, *original, onTile);
    object.setName(std::string(enumName(icon)));
    return remember(object);
}

void DrawnObjects::ChangeIcon(ViewObject iconObject, IconType icon) {
    const SceneObject* const object = find(iconObject);
    const Template* const original = m_around.templates.getIcon(icon);
    if (object && original)
        object->need<SpriteRenderer>().setSprite(original->root().need<SpriteRenderer>().sprite());
}

// ---- Places -------------------------------------------------------------------------------------

glm::vec3 DrawnObjects::placeOf(const Slot& slot, float z) const {
    return placeOf(slot.m_coord.x, slot.m_coord.y, z);
}

Vec2 DrawnObjects::getScale(ViewObject handle) {
    const SceneObject* const object = find(handle);
    return object ? Vec2{object->localScale().x, object->localScale().y} : Vec2{1, 1};
}

void DrawnObjects::setScaleX(ViewObject handle, float scale) {
    if (SceneObject* object = find(handle))
        object->setLocalScale({scale, object->localScale().y, object->localScale().z});
}

void DrawnObjects::setScaleY(ViewObject handle, float scale) {
    if (SceneObject* object = find(handle))
        object->setLocalScale({object->localScale().x, scale, object->localScale().z});
}

void DrawnObjects::setPosition(ViewObject handle, float x, float y, float z) {
    SceneObject* const object = find(handle);
    if (!object) return;
    object->setPosition(placeOf(x, y, z));
    fadeIn(*object, x, y);
}

void DrawnObjects::shiftObject(ViewObject handle, Vec3 by) {
    if (SceneObject* object = find(handle))
        object->setPosition(object->position() + glm::vec3(by.x, by.y, by.z));
}

// New tiles come from above the tray and show as they cross its edge.
void DrawnObjects::fadeIn(SceneObject& object, float x, float y) {
    // Where a tile begins to show, and where it shows fully: in cells above the highest cell of its column.
    constexpr float shows = 1.1f, shown = 0.6f;
    if (m_tops.empty())
        for (int column = 0; column < m_board->grid().width(); ++column) {
            int row = 0;
            while (row < m_board->grid().height() && !m_board->grid().at(column, row)) ++row;
            m_tops.push_back(static_cast<float>(row));
        }
    const auto column = static_cast<std::size_t>(std::clamp(x + 0.5f, 0.f, m_drawParams.m_boardWidth - 1));
    const float above = m_tops[column] - y;
    const auto entering = std::ranges::find(m_entering, &object, &Ref<SceneObject>::get);
    if (above <= shown && entering == m_entering.end()) return;
    const float alpha = std::clamp((shows - above) / (shows - shown), 0.f, 1.f);
    for (SpriteRenderer* picture : object.getAllBelow<SpriteRenderer>())
        picture->setColour(picture->colour().withAlpha(alpha));
    for (MeshRenderer* mesh : object.getAllBelow<MeshRenderer>())
        mesh->values().set("_Color", Colour().withAlpha(alpha));
    if (above <= shown)
        m_entering.erase(entering);
    else if (entering == m_entering.end())
        m_entering.emplace_back(object);
}

Vec3 DrawnObjects::getScreenPosition(ViewObject handle) {
    const SceneObject* const object = find(handle);
    if (!object || !m_around.camera) return {};
    const glm::vec3 screen = m_around.camera->worldToScreen(object->position());
    return {screen.x, screen.y, screen.z};
}

Vec3 DrawnObjects::GetBoardToLocalPosition(float x, float y, float z) {
    const glm::vec3 place = placeOf(x, y, z);
    return {place.x, place.y, place.z};
}

void DrawnObjects::Hide(ViewObject object) {
    setVisible<SpriteRenderer>(find(object), false, SceneObject::Which::activeOnly);
}
void DrawnObjects::Show(ViewObject object) {
    setVisible<SpriteRenderer>(find(object), true, SceneObject::Which::all);
}
void DrawnObjects::HideWithMesh(ViewObject object) {
    setVisible<MeshRenderer>(find(object), false, SceneObject::Which::activeOnly);
}
void DrawnObjects::ShowWithMesh(ViewObject object) {
    setVisible<MeshRenderer>(find(object), true, SceneObject::Which::activeOnly);
}
void DrawnObjects::ActivateObj(ViewObject handle) {
    if (SceneObject* object = find(handle)) object->setActive(true);
}
void DrawnObjects::DecativateObj(ViewObject handle) {
    if (SceneObject* object = find(handle)) object->setActive(false);
}

void DrawnObjects::setConveyorSlot(ViewObject beltCell, Slot& slot) {
    const SceneObject* const object = find(beltCell);
    if (auto* cell = object ? object->get<ConveyorCell>() : nullptr) cell->setConveyorSlot(slot);
}

// ---- Motion -------------------------------------------------------------------------------------

void DrawnObjects::rotateObject(ViewObject handle, float angle) {
    if (SceneObject* object = find(handle))
        object->setLocalAngles(object->localAngles() + glm::vec3(0, 0, angle));
}

void DrawnObjects::rotatePiece(Piece& piece, float angle, float duration) {
    const float theShortWay = std::remainder(angle, 360.f);
    SceneObject* const object = find(piece.m_sprite);
    if (!object) return;
    SceneObject* const part = object->find("Turning");  // some pieces turn only this part
    turnTo(part ? *part : *object, {0, 0, theShortWay}, {.over = duration});
}

// Turns the child that holds a rocket's picture, so that the piece itself can still stretch upwards as
// it falls.
void DrawnObjects::changeObjectState(Piece& piece, Quorb::ObjectState state, bool useAnimation) {
    constexpr Seconds turns = 0.2;
    const SceneObject* const object = find(piece.m_sprite);
    SceneObject* const look = object ? object->find("Look") : nullptr;
    if (!look) return;
    const glm::vec3 angles{0, 0, state == Quorb::ObjectState::Horizontal ? 0 : -90};
    if (useAnimation)
        turnTo(*look, angles, {.over = turns, .ease = Ease::outBack});
    else
        look->setLocalAngles(angles);
}

void DrawnObjects::MoveObject(
    ViewObject handle, float x, float y, float z, float delay, float duration, bool above) {
    SceneObject* const object = find(handle);
    if (!object) return;
    const glm::vec3 lift{0, 0, above ? oneNearer : 0};
    object->setLocalPosition(object->localPosition() + lift);
    moveTo(*object, placeOf(x, y, z) + lift, {.over = duration, .after = delay});
}

void DrawnObjects::MoveSwipe(Piece& piece, float x, float y, float z, float duration, bool above) {
    MoveObject(piece.m_sprite, x, y, z, 0, duration, above);
}
void DrawnObjects::MoveConveyorBelt(Piece& piece, float x, float y, float z, float duration) {
    MoveObject(piece.m_sprite, x, y, z, 0, duration, false);
}
void DrawnObjects::MoveShuffle(
    Piece& piece, float x, float y, float z, float duration, std::function<void()> onPieceLanded) {
    HeadlessView::MoveShuffle(piece, x, y, z, duration, std::move(onPieceLanded));
    MoveObject(piece.m_sprite, x, y, z, 0, duration, false);
}

// ---- Colours ------------------------------------------------------------------------------------

Colour DrawnObjects::tintFor(Quorb::Colors color) {
    switch (color) {
    case Quorb::Colors::ChibiDarkenColor: return {0.3f, 0.3f, 0.3f};
    case Quorb::Colors::DarkenColor: return {0.25f, 0.25f, 0.25f};
    default: return {};
    }
}

void DrawnObjects::updateDarkFactor(ViewObject handle, Quorb::Colors color) {
    if (const SceneObject* object = find(handle)) tint(*object, tintFor(color));
}

// Gives all pictures of the object this colour. Each picture keeps its own alpha.
void DrawnObjects::tint(const SceneObject& object, const Colour& colour) {
    for (SpriteRenderer* picture : object.getAllBelow<SpriteRenderer>(SceneObject::Which::activeOnly))
        picture->setColour(colour.withAlpha(picture->colour().a));
    for (MeshRenderer* mesh : object.getAllBelow<MeshRenderer>(SceneObject::Which::activeOnly))
        mesh->values().set("_Color", colour);
}

void DrawnObjects::SetObjestDarknessFloat(ViewObject handle, float darkness) {
    const float light = 1 - darkness;
    if (const SceneObject* object = find(handle)) tint(*object, {light, light, light});
}

void DrawnObjects::setGlobalShaderFloat(std::string_view name, float value) {
    scene().shared<Visuals>().values.set(name, value);
}

// ---- Clips and sounds ---------------------------------------------------------------------------

namespace {

Animation* clipsOf(const SceneObject* object) { return object ? object->getBelow<Animation>() : nullptr; }

}  // namespace

void DrawnObjects::PlayAnimationByName(ViewObject handle, float delay, std::string_view clip, float over) {
    Animation* const animation = clipsOf(find(handle));
    if (!animation || !animation->has(clip)) return;
    if (over > 0) animation->setSpeed(clip, animation->length(clip) / over);
    later(delay, [playing = Ref<Animation>(animation), name = std::string(clip)] {
        if (playing) playing->play(name);
    });
}

void DrawnObjects::playAnimationByIndex(ViewObject handle, float delay, int clip) {
    if (const Animation* animation = clipsOf(find(handle)))
        PlayAnimationByName(handle, delay, animation->nameAt(static_cast<std::size_t>(clip)));
}

void DrawnObjects::tell(ViewObject handle, std::string_view method, ViewValue value, float delay) {
    const SceneObject* const object = find(handle);
    if (!object) return;
    const auto call = [](const SceneObject& on, std::string_view name, const ViewValue& with) {
        const auto components = on.getAllBelow<Component>(SceneObject::Which::all);
        return std::ranges::any_of(components, [&](Component* part) { return part->call(name, with); });
    };
    if (delay <= 0) {
        if (!call(*object, method, value))
            logWarning("nothing on '{}' has a method {}", object->name(), method);
        return;
    }
    const auto* const text = std::get_if<std::string_view>(&value);
    later(delay, [call, on = Ref<const SceneObject>(object), name = std::string(method), value,
                     kept = std::string(text ? *text : "")] {
        if (on) call(*on, name, std::holds_alternative<std::string_view>(value) ? ViewValue(kept) : value);
    });
}

void DrawnObjects::PlayAnimationsSequence(
    ViewObject handle, float delay, std::string_view first, std::string_view then) {
    Animation* const animation = clipsOf(find(handle));
    if (!animation) return;
    later(delay, [playing = Ref<Animation>(animation), first = std::string(first), then = std::string(then)] {
        if (!playing) return;
        playing->play(first);
        playing->queue(then);
    });
}

void DrawnObjects::playOnDestroySound(const SceneObject& object) {
    const auto* const source = object.get<AudioSource>();
    if (source && !source->playsAtOnce() && m_around.sounds)
        m_around.sounds->play(source->clip(), source->volume());
}
