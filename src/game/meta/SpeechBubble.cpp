#include "meta/SpeechBubble.h"

#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "meta/CameraHandler.h"
#include "render/Visuals.h"
#include "ui/Text.h"
#include "ui/WorldToCameraPositon.h"

namespace {

constexpr glm::vec3 fromTheLeft{2.44f, 1.05f, 0}, fromTheRight{-2.63f, 3.21f, 0};

const Camera* viewer(Scene& scene) {
    const SceneObject* camera = scene.find(MAIN_CAMERA_NAME);
    return camera ? camera->get<Camera>() : nullptr;
}

}  // namespace

SpeechBubble::SpeechBubble(AssetManager& assets, SceneObject& speaker, const std::string& text)
    : m_speaker(speaker), m_canvas(assets.instantiate("Assets/Bundles/Quest/CanvasBuble")) {
    if (!m_canvas) return;
    SetCanvasProperties(*m_canvas);
    Scene& scene = assets.scene();
    const Camera* camera = viewer(scene);
    const bool left = !camera || camera->worldToScreen(speaker.position()).x <=
                                     static_cast<float>(scene.shared<Visuals>().screen.x / 2);
    m_offset = left ? fromTheLeft : fromTheRight;
    const auto* own = speaker.get<BubbleCharacterController>();
    if (own && glm::length(own->RightBubbleOffsetDlg) > 0)
        m_offset = left ? own->LeftBubbleOffsetDlg : own->RightBubbleOffsetDlg;
    for (const auto& [tail, shown] : {std::pair("SharkFinLeft", left), std::pair("SharkFinRight", !left)})
        if (SceneObject* found = m_canvas->findBelow(tail)) found->setActive(shown);
    if (const SceneObject* label = m_canvas->find("ParentHolder/BubleStage/Text"))
        if (auto* words = label->get<Text>()) words->setText(text);
    if (SceneObject* holder = m_canvas->find("ParentHolder")) holder->add<WorldToCameraPositon>();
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

// Whoever zooms out sees the bubble as near to the head as before.
void SpeechBubble::follow() {
    auto* place = m_canvas ? m_canvas->getBelow<WorldToCameraPositon>() : nullptr;
    if (!place || !m_speaker) return;
    const Camera* camera = viewer(*m_canvas->scene());
    const float size = camera ? camera->orthographicSize() : 0;
    const float zoom =
        size < CameraHandler::StartOrthographicSize ? 1 : size / CameraHandler::StartOrthographicSize * 0.96f;
    place->WorldPosTarget = m_speaker->position() + m_offset * zoom;
}
