#include "meta/SpeechBubble.h"

#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "meta/CameraHandler.h"
#include "meta/MetagameItem.h"
#include "meta/PaperPuppet.h"
#include "render/Visuals.h"
#include "widgets/Parts.h"
#include "widgets/WorldToCameraPositon.h"

// A kind of bubble, and where it hangs. The usual places are for characters who have none of their own.
struct SpeechBubble::Kind {
    using Places = BubbleCharacterController;
    std::string_view asset;
    glm::vec3 Places::*fromTheLeft, Places::*fromTheRight;
    glm::vec3 usualFromTheLeft, usualFromTheRight;

    static const Kind words, threeDots;
};
const SpeechBubble::Kind SpeechBubble::Kind::words{"Assets/Bundles/Quest/CanvasBuble",
    &Places::LeftBubbleOffsetDlg, &Places::RightBubbleOffsetDlg, {2.44f, 1.05f, 0}, {-2.63f, 3.21f, 0}};
const SpeechBubble::Kind SpeechBubble::Kind::threeDots{"Assets/Bundles/Quest/CanvasBubleV2",
    &Places::LeftBubbleOffset3Dots, &Places::RightBubbleOffset3Dots, {0.5f, 1.8f, 0}, {-0.7f, 1.8f, 0}};

namespace {

const Camera* viewer(Scene& scene) {
    const SceneObject* camera = scene.find(MAIN_CAMERA_NAME);
    return camera ? camera->get<Camera>() : nullptr;
}

// The bubble of a thing that speaks hangs over the heads of people who stand there, so that nobody
// takes it for theirs.
glm::vec3 overThing(const SceneObject& thing, bool left) {
    constexpr float seenFromAbove = 0.866f;  // how much of a height is seen
    constexpr float aside = 0.85f, room = 0.5f, leastHeight = 1.7f;
    const Bounds look = CalculateBBox(thing);
    const float rise = look.empty() ? 0 : (look.max.y - thing.position().y) / seenFromAbove;
    const float up = (std::max(rise, leastHeight) + room) / seenFromAbove, way = left ? aside : -aside;
    return {way, up, -way};
}

bool standsLeft(const SceneObject& speaker) {
    Scene& scene = *speaker.scene();
    const Camera* camera = viewer(scene);
    return !camera || camera->worldToScreen(speaker.position()).x <=
                          static_cast<float>(scene.shared<Visuals>().screen.x / 2);
}

}  // namespace

SpeechBubble::SpeechBubble(AssetManager& assets, SceneObject& speaker, const std::string& text, Tail tail)
    : SpeechBubble(assets, speaker, Kind::words, tail) {
    if (m_canvas) writePart(*m_canvas, "ParentHolder/BubleStage/Text", text);
}

SpeechBubble::SpeechBubble(AssetManager& assets, SceneObject& speaker)
    : SpeechBubble(assets, speaker, Kind::threeDots, Tail::towardsHim) {}

SpeechBubble::SpeechBubble(AssetManager& assets, SceneObject& speaker, const Kind& kind, Tail tail)
    : m_speaker(speaker), m_canvas(assets.instantiate(kind.asset)) {
    constexpr float face = 80;  // half of a face: the bubble may move aside by as much
    if (!m_canvas) return;
    SetCanvasProperties(*m_canvas);
    const bool left = tail == Tail::towardsHim ? standsLeft(speaker) : tail == Tail::left;
    m_offset = left ? kind.usualFromTheLeft : kind.usualFromTheRight;
    const auto* own = speaker.get<BubbleCharacterController>();
    if (own && glm::length(own->*kind.fromTheRight) > 0)
        m_offset = own->*(left ? kind.fromTheLeft : kind.fromTheRight);
    if (speaker.get<MetagameItem>()) m_offset = overThing(speaker, left);
    showPart(*m_canvas, "SharkFinLeft", left);
    showPart(*m_canvas, "SharkFinRight", !left);
    if (SceneObject* holder = m_canvas->find("ParentHolder")) {
        const SceneObject* stage = holder->find("BubleStage");
        auto& place = holder->add<WorldToCameraPositon>();
        place.room = stage ? stage->size() / 2.f : glm::vec2(0);
        place.aside = left ? face : -face;
    }
    follow();
}

SpeechBubble& SpeechBubble::operator=(SpeechBubble&& other) noexcept {
    std::swap(m_speaker, other.m_speaker);
    std::swap(m_canvas, other.m_canvas);
    std::swap(m_offset, other.m_offset);
    return *this;
}

void SpeechBubble::close() {
    if (m_canvas) m_canvas->destroy();
}

void SpeechBubble::keepOnScreen() {
    constexpr glm::vec2 rim{20, 20}, button{280, 90};  // the screen's rim, and the buttons in its corners
    auto* place = m_canvas ? m_canvas->getBelow<WorldToCameraPositon>() : nullptr;
    if (!place) return;
    place->alwaysSeen = true;
    place->room += rim;
    place->corners = button;
}

// When the player zooms out, the bubble stays as near to the head as before.
void SpeechBubble::follow() {
    auto* place = m_canvas ? m_canvas->getBelow<WorldToCameraPositon>() : nullptr;
    if (!place || !m_speaker) return;
    const Camera* camera = viewer(*m_canvas->scene());
    const float size = camera ? camera->orthographicSize() : 0;
    const float zoom =
        size < CameraHandler::StartOrthographicSize ? 1 : size / CameraHandler::StartOrthographicSize * 0.96f;
    // In a moving boat, the speaker's picture isn't where his object is.
    const auto* look = m_speaker->get<PaperPuppet>();
    const auto* thing = m_speaker->get<MetagameItem>();
    const SceneObject& seen = look && look->puppet ? *look->puppet : thing ? thing->seen() : *m_speaker;
    place->WorldPosTarget = seen.position() + m_offset * zoom;
}
