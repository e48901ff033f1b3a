#pragma once

#include "data/Json.h"

#include <algorithm>
#include <vector>

// Clubs or players who compete in an event, the best first.
class Standings {
public:
    struct Row {
        int id, score;
    };
    template <class List, class Score>
    Standings(const List& list, Score scoreOf) {
        for (const auto& each : list) m_rows.push_back({each.id, scoreOf(each)});
        std::ranges::stable_sort(m_rows, std::ranges::greater(), &Row::score);
    }

    [[nodiscard]] const std::vector<Row>& rows() const { return m_rows; }
    // Score, place and rank are 0 for an id that isn't in the list.
    [[nodiscard]] int scoreOf(int id) const { return placeOf(id) == 0 ? 0 : find(id)->score; }
    [[nodiscard]] int placeOf(int id) const {
        const auto found = find(id);
        return found == m_rows.end() ? 0 : static_cast<int>(found - m_rows.begin()) + 1;
    }
    [[nodiscard]] int rankOf(int id) const {  // those with equal scores share the best place among them
        if (placeOf(id) == 0) return 0;
        const auto first = std::ranges::find(m_rows, scoreOf(id), &Row::score);
        return static_cast<int>(first - m_rows.begin()) + 1;
    }
    [[nodiscard]] Json asTexts() const {  // id and score of each
        Json all = Json::object();
        for (const Row& each : m_rows) all[std::to_string(each.id)] = std::to_string(each.score);
        return all;
    }

private:
    [[nodiscard]] std::vector<Row>::const_iterator find(int id) const {
        return std::ranges::find(m_rows, id, &Row::id);
    }
    std::vector<Row> m_rows;
};
