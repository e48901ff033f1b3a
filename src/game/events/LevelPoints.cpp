#include "events/LevelPoints.h"

#include "Board.h"
#include "LevelMoments.h"
#include "events/GameEventsManager.h"
#include "level/LevelManager.h"
#include "player/ids/LevelIds.h"

using enum EventType;
using enum WhiteboardPredefinedId;

namespace {

template <class Key>
int pointsFor(const FileMap<Key, int>* points, Key key) {
    const auto found = points ? points->find(key) : typename FileMap<Key, int>::const_iterator();
    return points && found != points->end() ? found->second : 0;
}

}  // namespace

LevelPoints::LevelPoints(Heart& game, GameEventsManager& events) : m_game(game), m_events(events) {
    for (const EventRow& row : eventRows())
        if (row.points) m_rules.push_back({row.points(events.balance()), row.type});
    game.levelMoments.started.connect(events, [this](const PlayedLevel&) { begin(); });
    game.levelMoments.powerUpExploded.connect(
        events, [this](EPieceType powerUp, int& shown) { onPowerUpExplode(powerUp, shown); });
    game.levelMoments.pearlExploded.connect(events, [this](int& shown) { onPearlExplode(shown); });
    game.levelMoments.popupOpened.connect(events, [this](LevelPopup which, SceneObject&) {
        if (which == LevelPopup::won) endOfFeast();
    });
}

int LevelPoints::of(EventType type) const {
    const auto found = m_points.find(type);
    return found == m_points.end() ? 0 : found->second;
}

void LevelPoints::begin() {
    const int difficulty = m_game.levels.getCurrentLevelDifficulty(m_game.whiteboard.valueOf(CURRENT_LEVEL));
    m_points.clear();
    m_rainbowInFeast = 0;
    for (const Rule& rule : m_rules)
        if (m_events.counts(rule.type)) add(rule.type, pointsFor(rule.byDifficulty, difficulty));
}

// Adds the points of a power-up that goes off. Points for the league also fly from the board, so they are
// added to `shown`. In the feast after the win the points only fly, since credit() has already counted them.
void LevelPoints::onPowerUpExplode(EPieceType powerUp, int& shown) {
    const bool playing = m_game.whiteboard.valueOf(LEVEL_FINISHED) != 1;
    for (const Rule& rule : m_rules) {
        const int points = pointsFor(rule.whilePlaying, powerUp);
        if (points == 0 || !m_events.counts(rule.type)) continue;
        if (playing) add(rule.type, points);
        if (rule.type == BOOSTER) shown += points;
    }
}

void LevelPoints::onPearlExplode(int& shown) {
    if (!m_events.counts(RAINBOW)) return;
    ++shown;
    if (m_game.whiteboard.valueOf(LEVEL_FINISHED) == 1)
        ++m_rainbowInFeast;
    else
        ++m_points[RAINBOW];
}

void LevelPoints::credit() {
    const auto* level = m_game.feature<LevelManager>();
    if (Quorb::Board* board = level ? level->board() : nullptr) {
        Ending& ending = board->ending();
        for (const Rule& rule : m_rules) {
            if (!m_events.counts(rule.type)) continue;
            for (const auto& pieces : {ending.GetWinQuorbPieces(), ending.GetWinPowerUpTypes()})
                for (const EPieceType piece : pieces) add(rule.type, pointsFor(rule.inFeast, piece));
        }
    }
    for (const auto& [type, points] : m_points) m_events.addPoints(type, points);
}

// Gives the rainbow event the points for the pearls of the feast. If the feast was skipped, these pearls are
// still on the board, and count, too.
void LevelPoints::endOfFeast() {
    const auto* level = m_game.feature<LevelManager>();
    if (!level || !level->board() || !m_events.counts(RAINBOW)) return;
    const int points =
        std::exchange(m_rainbowInFeast, 0) + level->board()->powerUps().getSimulatedRainbowQuorbs();
    if (points == 0) return;
    m_events.addPoints(RAINBOW, points);
    m_game.SaveWhiteboardData();
}
