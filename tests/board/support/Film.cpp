#include "board/support/Film.h"

#include "catalogue/CoverTypes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>

using enum EPieceType;

namespace {

std::map<char, Mark> usualMarks() {
    std::map<char, Mark> marks = {{'.', {BALL_EMPTY}}, {'@', {DIAMOND_5}}, {'*', {DIAMOND_9}},
        {'=', {LINE_1_ROCKET_HORZ}}, {'|', {LINE_1_ROCKET_VERT}}, {'%', {RECHARGEABLE}}};
    for (EPieceType color = BALL_RED; char letter : {'R', 'B', 'G', 'Y', 'P', 'O'}) {
        marks[letter] = {color};
        marks[static_cast<char>(std::tolower(letter))] = {color, {ICE}};
        color = color + 1;
    }
    return marks;
}

}  // namespace

Film::Film(Setting setting, const std::vector<std::string>& rows) : m_marks(usualMarks()) {
    for (const auto& [letter, mark] : setting.marks) m_marks[letter] = mark;

    Level file;
    file.turnsMax = setting.moves;
    file.goals = setting.goals;
    file.powerUps = setting.rules;
    std::vector<int> chances(static_cast<std::size_t>(EChanceType::CHANCE_MAX));
    for (EPieceType type : setting.refill) ++chances[static_cast<std::size_t>(PieceTypeToChanceType(type))];
    file.initChance = file.emitChance = chances;
    file.slots = CellGrid((rows[0].size() + 1) / 2, std::vector<std::optional<Cell>>(rows.size()));
    for (std::size_t y = 0; y < rows.size(); ++y)
        for (std::size_t x = 0; x < file.slots->size(); ++x) {
            const char letter = rows[y].at(2 * x);
            if (letter == '-') continue;
            const Mark& mark = m_marks.at(letter);
            Cell& cell = (*file.slots)[x][y].emplace();
            cell.type = mark.type;
            if (!mark.layers.empty()) cell.layers = mark.layers;
        }
    if (setting.change) setting.change(file);
    begin(file, setting.seed);
    settle();
}

void Film::run(Seconds time) {
    for (const Seconds end = clock.game() + time - 1e-6; clock.game() < end;) step();
}

void Film::settle() {
    const Seconds longest = clock.game() + 60;
    const auto rests = [this] {
        if (view.pacer().DrawInProgress() || board.gravity().fallingBlocks() > 0) return false;
        return board.isSlotIdle() || board.hints().reshuffling() || board.IsGameFinished();
    };
    do {
        step();
        ASSERT_LT(clock.game(), longest) << "the board never rests:\n" << picture();
    } while (!rests());
}

void Film::tap(int x, int y) {
    touch(x, y);
    settle();
}

std::string Film::picture() const {
    const Grid& grid = const_cast<Film*>(this)->board.grid();
    std::string text;
    for (int y = 0; y < grid.height(); ++y)
        for (int x = 0; x < grid.width(); ++x) {
            if (x + y > 0) text += x == 0 ? '\n' : ' ';
            const Slot* const slot = grid.at(x, y);
            std::vector<EPieceType> layers;
            if (slot)
                for (const Piece* layer : slot->m_layer)
                    if (layer) layers.push_back(layer->m_type);
            const EPieceType type = !slot || !slot->m_filledWith ? BALL_EMPTY : slot->m_filledWith->m_type;
            const auto mark = std::ranges::find_if(m_marks, [&](const auto& entry) {
                return entry.second.type == type && entry.second.layers == layers;
            });
            text += !slot ? '-' : mark == m_marks.end() ? '?' : mark->first;
        }
    return text;
}
