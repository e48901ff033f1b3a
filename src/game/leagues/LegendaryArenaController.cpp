#include "leagues/LegendaryArenaController.h"

#include "EventLevels.h"
#include "LevelMoments.h"
#include "content/AssetManager.h"
#include "events/GameEventsManager.h"
#include "level/IntroLevelPopup.h"
#include "level/OutOfLivesPopup.h"
#include "player/LivesGenerator.h"
#include "player/ids/LeagueIds.h"
#include "quests/QuestsManager.h"
#include "ui/Text.h"

using enum WhiteboardPredefinedId;
using enum EventType;

LegendaryArenaController::LegendaryArenaController(Heart& game) : m_game(game) {}
LegendaryArenaController::~LegendaryArenaController() = default;

void LegendaryArenaController::begin() {
    auto& events = *m_game.feature<GameEventsManager>();
    events.permit(LEGENDARY_ARENA, {.begins = [this] {
        return IsActive() && m_game.whiteboard.valueOf(LAST_LEGENDARY_ARENA_EVENT_REWARD_RECIEVED) == 1;
    }});
    events.OnNewEvent.connect(*this, [this](const GameEvent& event) {
        if (event.type == LEGENDARY_ARENA) onNewEvent();
    });
    m_game.levelMoments.won.connect(*this, [this](const PlayedLevel& level) {
        if (level.type == CoreGameType::Legendary)
            m_game.whiteboard.GetData(CURRENT_LEVEL_LEGENDARY_ARENA)->add(1);
    });
    m_game.hud.button("ButtonLegendary", this, &LegendaryArenaController::PlayLegendaryArena);
    m_game.assetManager.scene().shared<EventLevels>().counting[CoreGameType::Legendary] = [this] {
        return runs();
    };
}

bool LegendaryArenaController::runs() const {
    return m_game.feature<GameEventsManager>()->IsGameEventActive(LEGENDARY_ARENA);
}

bool LegendaryArenaController::IsActive() const {
    const auto* quests = m_game.feature<QuestsManager>();
    const bool hasLevels = m_game.levels.getCurrentLevelID(CoreGameType::Legendary) > 0;
    return hasLevels && ((quests && quests->NoMoreQuests()) || m_game.levels.NoMoreLevels());
}

void LegendaryArenaController::PlayLegendaryArena() {
    if (!runs()) return;  // the event may have ended since the button was shown
    if (m_game.whiteboard.valueOf(LIVES) < 1 && !m_game.feature<LivesGenerator>()->isInfiniteLives()) {
        using enum OutOfLivesPopupResultEventArg::Action;
        auto* popup = m_outOfLives.make<OutOfLivesPopup>(
            {{Retry, [this] { PlayLegendaryArena(); }}, {Close}}, m_game, CoreGameType::Legendary);
        if (popup) popup->Show();
        return;
    }
    if (m_levelPopup) return;
    m_levelPopup = std::make_unique<IntroLevelPopup>(m_game);
    m_levelPopup->Show(CoreGameType::Legendary, false);
    m_levelPopup->OnResult.connect(*this, [this](const IntroLevelPopupResultEventArg& result) {
        const auto popup = std::move(m_levelPopup);
        popup->Hide();
        if (result.action == IntroLevelPopupResultEventArg::Action::Play)
            m_game.SwitchToLevel(result.selectedBoosters, result.infiniteBoosters, LevelReason::User, nullptr,
                CoreGameType::Legendary);
    });
}

// Each run of the arena counts its levels from the first one again, and has them in another order.
void LegendaryArenaController::onNewEvent() {
    m_game.whiteboard.GetData(LEGENDARY_ARENA_CURRENT_LEVEL_INDEX)->SetValue(0);
    m_game.whiteboard.GetData(CURRENT_LEVEL_LEGENDARY_ARENA)->SetValue(1);
}

void LegendaryArenaController::SetGoldCups(SceneObject& object, int amount) {
    object.setActive(amount >= 1);
    Text* text = amount >= 1 ? object.getBelow<Text>() : nullptr;
    if (text) text->setText(std::to_string(amount));
}
