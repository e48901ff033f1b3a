#include "level/LevelSettingsPanel.h"

#include "scene/Scene.h"
#include "ui/Presses.h"

#include <cmath>

LevelSettingsPanel::LevelSettingsPanel(SceneObject& levelUI)
    : m_settingsLTAnimation(levelUI.find<LTAnimation>("SafeAreaLevel/BgSetting")),
      m_shovelLTAnimation(levelUI.find<LTAnimation>("BoostersMain")) {}

void LevelSettingsPanel::hideBoosters() {
    if (m_shovelLTAnimation) m_shovelLTAnimation->LTPlayById("HideShovels");
}

void LevelSettingsPanel::onSettingsClick() {
    if (m_bAbortSettings || !m_settingsLTAnimation || !m_shovelLTAnimation) return;
    if (m_settinsOpened) return close();
    m_settinsOpened = true;
    hideBoosters();
    m_settingsLTAnimation->LTPlayById("in1");
    lockFor(m_shovelLTAnimation->duration);
}

void LevelSettingsPanel::close() {
    if (!m_settinsOpened || !m_settingsLTAnimation || !m_shovelLTAnimation) return;
    m_settinsOpened = false;
    m_settingsLTAnimation->LTPlayById("out1");
    m_settingsLTAnimation->scene().tweens().call(
        m_settingsLTAnimation->duration, [bar = m_shovelLTAnimation] { bar->LTPlayById("InShovel"); },
        m_shovelLTAnimation.get());
    lockFor(m_settingsLTAnimation->duration + m_shovelLTAnimation->duration);
}

void LevelSettingsPanel::closeAfterPressOutside() {
    if (m_bAbortSettings || !m_settingsLTAnimation) return;
    Scene& scene = m_settingsLTAnimation->scene();
    const glm::vec2 finger = scene.shared<Input>().pointer();
    if (!scene.shared<Presses>().isInside(m_settingsLTAnimation->object(), finger)) close();
}

void LevelSettingsPanel::lockFor(float seconds) {
    auto* jobs = QuestTimeController::Instance(m_settingsLTAnimation->scene());
    if (!jobs) return;
    m_bAbortSettings = true;
    jobs->SetSingleTimerJob(QuestTimeController::coreGameSettingsID, static_cast<int>(std::ceil(seconds)),
        [self = Ref(*this)](int) {
            if (self) self->m_bAbortSettings = false;
        });
}
