#include "scenes/IQuestAction.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "meta/MetaGame.h"
#include "scenes/CinemaPlayer.h"
#include "widgets/LocalizationManager.h"
#include "widgets/LocalizationTextComponent.h"

Heart& IQuestAction::game() const { return *Heart::of(m_player.scene()); }
MetaGame& IQuestAction::island() const { return *MetaGame::of(m_player.scene()); }

void IQuestAction::complete() { m_player.ReportActionCompleted(m_id); }

void IQuestAction::completeAfter(Seconds time) {
    m_player.AddDelayedFunc(
        m_id, [this] { complete(); }, time);
}

std::function<void()> IQuestAction::done() {
    return [self = Ref(*this)] {
        if (self) self->complete();
    };
}

SceneObject* IQuestAction::openUI(std::string_view key) {
    SceneObject* made = game().assetManager.instantiate(key, &m_player.object());
    if (made) SetCanvasProperties(*made);
    m_ui = made;
    return made;
}

void IQuestAction::showBlackScreen(std::string_view text) {
    constexpr Seconds toBeRead = 1.75;
    if (SceneObject* screen = openUI(blackScreen))
        if (auto* label = screen->getBelow<LocalizationTextComponent>())
            label->setText(text.empty() ? "" : L::t(text));
    m_darkness = Darkness::falls;
    m_player.AddDelayedFunc(
        m_id, [this] { m_darkness = Darkness::whole; }, darknessFalls);
    completeAfter(toBeRead);
}
