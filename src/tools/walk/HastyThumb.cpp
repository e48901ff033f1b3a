#include "HastyThumb.h"

#include "GameStage.h"

#include "Board.h"
#include "LevelPlayer.h"
#include "level/LevelManager.h"

#include <map>

Quorb::Board& HastyThumb::board() const { return *m_stage.levelManager().board(); }

// Chooses the group that is tapped first. Also keeps the moves from running out.
Slot* HastyThumb::choose() {
    LevelPlayer(m_stage.driver).waitForBoard();
    if (board().IsGameFinished()) return nullptr;
    board().turns().setTurnsLeft(50);
    if (m_played != &board()) {
        m_played = board();
        m_chooser.emplace(board());
    }
    return m_chooser->choose();
}

std::optional<int> HastyThumb::tapTwice() {
    const Slot* const best = choose();
    if (!best) return std::nullopt;
    return movesOf({best->m_coord, best->m_coord});
}

std::optional<int> HastyThumb::tapAnother() {
    Slot* const best = choose();
    const std::optional<Vec2> other = best ? otherGroup(*best) : std::nullopt;
    if (!other) return std::nullopt;
    return movesOf({best->m_coord, *other});
}

std::optional<int> HastyThumb::takeTurns() {
    Slot* const best = choose();
    const std::optional<Vec2> other = best ? otherGroup(*best) : std::nullopt;
    if (!other) return std::nullopt;
    return movesOf({best->m_coord, *other, best->m_coord}, 0.14f);
}

std::optional<bool> HastyThumb::tapBesideMotion() {
    Slot* const best = choose();
    if (!best) return std::nullopt;
    std::map<const Slot*, const Piece*> lay;
    for (const Slot* slot : board().grid().slots()) lay[slot] = slot->m_filledWith;
    const int before = board().turns().turnsMade();
    tap(best->m_coord);
    m_stage.driver.wait(m_chance.range(0.5f, 2.f));
    const auto liesStill = [&](const Slot* slot) { return slot->m_filledWith == lay[slot]; };
    const auto isThere = [&](Slot* slot) {
        const std::vector<Slot*> group = groupOf(*slot);
        return !group.empty() && std::ranges::all_of(group, liesStill);
    };
    std::vector<Slot*> still;
    std::ranges::copy_if(board().grid().slots(), std::back_inserter(still), isThere);
    if (m_stage.levelManager().boardRests() || board().turns().turnsMade() != before + 1 || still.empty())
        return std::nullopt;
    Slot& tapped = *anyOf(still);
    tap(tapped.m_coord);
    waitForAll();
    if (board().turns().turnsMade() > before + 1) return true;
    if (board().IsGameFinished() || !isThere(&tapped)) return std::nullopt;  // the first tap may have won
    return false;
}

std::vector<Slot*> HastyThumb::groupOf(Slot& slot) {
    const bool isFree =
        slot.m_filledWith && slot.m_filledWith->isBall() && !slot.isCovered() && !slot.isBlockingClick();
    return isFree ? slot.checkAndQuorb1() : std::vector<Slot*>();
}

Slot* HastyThumb::anyOf(const std::vector<Slot*>& slots) {
    if (slots.empty()) return nullptr;
    return slots[static_cast<std::size_t>(m_chance.range(0, static_cast<int>(slots.size())))];
}

// Finds a second group in other columns. It doesn't move when the first one is popped, so the player finds it
// where he saw it.
std::optional<Vec2> HastyThumb::otherGroup(Slot& first) {
    std::vector<Slot*> others;
    const std::vector<Slot*> popped = groupOf(first);
    if (popped.size() < 2) return std::nullopt;
    const auto isAside = [&](const Slot* slot) {
        return std::ranges::none_of(
            popped, [&](const Slot* gone) { return std::abs(gone->x() - slot->x()) < 2; });
    };
    for (Slot* slot : board().grid().slots())
        if (const std::vector<Slot*> group = groupOf(*slot);
            group.size() > 1 && std::ranges::all_of(group, isAside))
            others.push_back(slot);
    const Slot* const other = anyOf(others);
    return other ? std::optional(other->m_coord) : std::nullopt;
}

int HastyThumb::movesOf(std::initializer_list<Vec2> cells, float longestPause) {
    const int before = board().turns().turnsMade();
    for (const Vec2 cell : cells) {
        tap(cell);
        m_stage.driver.wait(m_chance.range(0.06f, longestPause));
    }
    waitForAll();
    return board().turns().turnsMade() - before;
}

// Waits until the board rests, and stays so: a tap may have waited for that.
void HastyThumb::waitForAll() {
    for (int i = 0; i < 2; ++i) {
        m_stage.driver.wait(0.5);
        LevelPlayer(m_stage.driver).waitForBoard();
    }
}

void HastyThumb::tap(Vec2 cell) {
    constexpr float strays = 1.2f;  // how many millimetres a tap may miss the cell's middle by
    constexpr Seconds stays = 0.08;
    Driver& driver = m_stage.driver;
    const Camera& camera = *driver.need("LevelCamera").get<Camera>();
    const glm::vec2 place(camera.worldToScreen(
        m_stage.levelManager().boardView()->drawParams().boardToLocalSpace(cell.x, cell.y, 0)));
    const glm::vec2 beside(m_chance.range(-strays, strays), m_chance.range(-strays, strays));
    driver.engine().input.press(place + beside * driver.engine().presses.millimetre(), 1);
    driver.wait(stays);
    driver.engine().input.release(1);
}
