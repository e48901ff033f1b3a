#include "popups/OpenQuestion.h"

#include "popups/ExitScreen.h"
#include "scene/Scene.h"

void OpenQuestion::on(SceneObject& popup, std::function<bool()> holds, std::function<void()> over) {
    auto& question = popup.add<OpenQuestion>();
    question.m_holds = std::move(holds);
    question.m_over = std::move(over);
}

void OpenQuestion::frame() {
    if (!isStale()) return;
    const Component* const inFront = scene().shared<ExitScreens>().PeekExitScreenZ(scene());
    const bool covered = !inFront || !inFront->object().isBelow(object());
    if (covered) return;
    const std::function<void()> next = m_over;  // the popup may be destroyed, and m_over with it
    next();
}
