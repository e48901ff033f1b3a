#include "Sheet.h"

#include <algorithm>

namespace {

std::vector<std::string>::const_iterator find(const std::vector<std::string>& cells, std::string_view title) {
    return std::ranges::find(cells, title, [](const std::string& cell) { return trim(cell); });
}

}  // namespace

bool Sheet::Row::isHeading() const {
    return std::ranges::count_if(m_cells, [](const std::string& cell) { return !trim(cell).empty(); }) == 1;
}

Sheet::Sheet(std::string_view text, std::string_view title, Slips* slips) : m_slips(slips) {
    for (std::string& line : splitLines(text))
        if (!m_titles.empty()) {
            if (!trim(line).empty()) rows.emplace_back(*this, std::move(line));
        } else if (std::vector<std::string> cells = split(line, '\t'); find(cells, title) != cells.end()) {
            m_titles = std::move(cells);
        }
    if (m_titles.empty()) throw DataError(fmt::format("the sheet has no column '{}'", title));
}

std::size_t Sheet::column(std::string_view title) const {
    const auto found = find(m_titles, title);
    if (found == m_titles.end()) throw DataError(fmt::format("the sheet has no column '{}'", title));
    return static_cast<std::size_t>(found - m_titles.begin());
}
