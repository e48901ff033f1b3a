/*
 * Has the player make a power-up from a prepared group, set it off, and read a closing text. Each
 * tap callback only schedules the next step, because the board gets the tap after the callback
 * returns.
 */
#include "lessons/PowerUpTutorial.h"

using enum EPieceType;

namespace {

// The power-up of each lesson, and the cell of the group that makes it in the lesson's level.
constexpr std::pair<EPieceType, Vec2> groups[] = {{DIAMOND_5, {6, 4}}, {LINE_1_ROCKET_EITHER, {4, 5}}};

}  // namespace

void PowerUpTutorial::Start() {
    later(0, [this] { startStep1(); });
}

void PowerUpTutorial::startStep1() {
    const auto place = std::ranges::find(groups, m_entry.pieceType, &std::pair<EPieceType, Vec2>::first);
    if (place == std::end(groups)) return end();
    const std::vector<Vec2> group = groupAt(place->second);
    // The group must be just large enough for this very power-up. If the board differs, the lesson
    // ends rather than promise the wrong piece.
    if (board().powerUps().getMaxPowerUpByPieces(static_cast<int>(group.size())) != m_entry.pieceType)
        return end();
    overlay().ShowDarkScreenExcludeSlots(group);
    askForTap(group, 0, [this] { later(1, [this] { startStep2(); }); });
}

void PowerUpTutorial::startStep2() {
    const std::vector<Vec2> powerUp = findTheCreatedPowerupSlot();
    overlay().ShowDarkScreenExcludeSlots(powerUp);
    overlay().HighlightGoals();
    askForTap(powerUp, 1, [this] { later(2, [this] { startStep3(); }); });
}

void PowerUpTutorial::startStep3() {
    overlay().ShowDarkScreenExcludeSlots({});
    tell(2, [this] {
        end();
        achieved("PowerUpTutorialCompleted");
    });
}

std::vector<Vec2> PowerUpTutorial::findTheCreatedPowerupSlot() const {
    for (const Slot* slot : board().grid().slots())
        if (const Piece* piece = slot->m_filledWith)
            if (piece->m_type == m_entry.pieceType || isIncludedIn(piece->m_type, m_entry.pieceType))
                return {slot->m_coord};
    return {};
}
