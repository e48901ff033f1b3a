#include "club_events/RelicHunt.h"

#include "LevelMoments.h"
#include "club_events/ClubEvents.h"
#include "club_events/Rivals.h"
#include "events/EventsInLevels.h"
#include "events/GameEventsManager.h"
#include "player/ids/ClubIds.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

using enum EventType;

namespace {

constexpr WhiteboardPredefinedId relics[] = {RELIC0, RELIC1, RELIC2, RELIC3};
// The parts that show the kinds of relics. They have the same names in all templates.
constexpr std::string_view pictures[] = {"Relic", "gold", "silver", "wood"};
struct Lost {
    std::string_view icon, outOfMoves, givenUp;
};
constexpr Lost lost[] = {
    {"EpicRelic", "You will lose the <color=#2f88e0>Epic Relic</color> if you lose this level now!",
        "Careful! You will lose the <color=#2f88e0>Epic Relic</color> for the <color=#2f88e0>Relic "
        "Rush</color> event if you give up"},
    {"GoldRelic", "You will lose the <color=#2f88e0>Gold Relic</color> if you lose this level now!",
        "Careful! You will lose the <color=#2f88e0>Gold Relic</color> for the <color=#2f88e0>Relic "
        "Rush</color> event if you give up"},
    {"SilverRelic", "You will lose the <color=#2f88e0>Silver Relic</color> if you lose this level now!",
        "Careful! You will lose the <color=#2f88e0>Silver Relic</color> for the <color=#2f88e0>Relic "
        "Rush</color> event if you give up"}};

}  // namespace

void RelicHunt::begin() {
    m_events = m_game.feature<GameEventsManager>();
    m_events->OnNewEvent.connect(*this, [this](const GameEvent& event) {
        if (event.type != RELIC_HUNTER) return;
        for (const auto id :
            {RELIC0, RELIC1, RELIC2, RELIC3, LEVEL_REPLAYS_RELICHUNT, LEVEL_REPLAYS_LEGENDARY_RELICHUNT})
            m_game.whiteboard.GetData(id)->SetValue(0);
        m_game.SaveWhiteboardData();
    });
    m_game.levelMoments.started.connect(*this, [this](const PlayedLevel& level) {
        const bool counted = level.type != CoreGameType::VesperCavern;
        const auto tries = level.type == CoreGameType::Legendary ? LEVEL_REPLAYS_LEGENDARY_RELICHUNT
                                                                 : LEVEL_REPLAYS_RELICHUNT;
        m_attempt = counted ? std::max(m_game.whiteboard.valueOf(tries), 1) : 1;
    });
    m_game.levelMoments.won.connect(*this, [this](const PlayedLevel& level) {
        m_broughtOne = level.type != CoreGameType::VesperCavern && m_events->counts(RELIC_HUNTER);
        if (m_broughtOne) addRelic(m_attempt);
    });
    m_game.levelMoments.popupOpened.connect(*this, [this](LevelPopup which, const SceneObject& popup) {
        const SceneObject* place = which == LevelPopup::won ? popup.findBelow("RelicIcon") : nullptr;
        if (place && m_broughtOne) showFound(*place);
    });
    m_game.feature<ClubEvents>()->of(RELIC_HUNTER).dressGain = [this](const SceneObject& button) {
        showFound(button);
    };
    addStake();
}

ScoreRelic RelicHunt::relicOf(int attempt) {
    return static_cast<ScoreRelic>(std::clamp(attempt, 1, static_cast<int>(std::size(relics))) - 1);
}

void RelicHunt::addRelic(int attempt) {
    m_found = relicOf(attempt);
    m_game.whiteboard.GetData(relics[static_cast<std::size_t>(m_found)])->add(1);
    Clubs::Relics all{};
    for (std::size_t kind = 0; kind < all.size(); ++kind) all[kind] = m_game.whiteboard.valueOf(relics[kind]);
    const int before = m_events->getGameEvent(RELIC_HUNTER).getGoalValue();
    m_events->addPoints(RELIC_HUNTER, calculateRelicPoints(all, m_events->balance()) - before);
}

void RelicHunt::showFound(const SceneObject& in) const {
    for (std::size_t kind = 0; kind < std::size(pictures); ++kind)
        showPart(in, pictures[kind], kind == static_cast<std::size_t>(m_found));
}

// Adds the warning that the player will lose a more precious relic if he loses the level. It isn't shown once
// only the least precious relic is left: he finds that one however many tries he needs.
void RelicHunt::addStake() {
    const auto holds = [this] {
        return m_events->counts(RELIC_HUNTER) && m_attempt <= static_cast<int>(std::size(lost));
    };
    const auto fill = [this](const SceneObject& panel, LevelPopup where) {
        for (const Lost& each : lost) showPart(panel, each.icon, false);
        const Lost& now = lost[m_attempt - 1];
        showPart(panel, now.icon);
        writePart(panel, "TextMain", L::t(where == LevelPopup::quit ? now.givenUp : now.outOfMoves));
    };
    m_game.feature<EventsInLevels>()->add({RELIC_HUNTER, "Relic", holds, fill});
}
