#include "Sheet.h"

#include <algorithm>
#include <set>

namespace {

bool isTitle(const std::string& cell, std::string_view title) { return trim(cell) == title; }

std::string noColumn(std::string_view title) { return fmt::format("the sheet has no column '{}'", title); }

}  // namespace

void addOnce(Slips& slips, std::string slip) {
    if (std::ranges::find(slips, slip) == slips.end()) slips.push_back(std::move(slip));
}

void throwIfAny(const Slips& slips) {
    if (!slips.empty()) throw DataError(fmt::format("balance sheets:\n{}", fmt::join(slips, "\n")));
}

void Sheet::Row::leaveOut(std::string_view problem) const {
    const Slips* slips = m_sheet.m_slips;
    const auto isAboutThis = [this](const std::string& slip) { return slip.ends_with(named("")); };
    if (slips && !isHeading() && std::ranges::none_of(*slips, isAboutThis)) addSlip(problem);
}

bool Sheet::Row::isHeading() const {
    return std::ranges::count_if(m_cells, [](const std::string& cell) { return !trim(cell).empty(); }) == 1;
}

Sheet::Sheet(std::string_view text, std::string_view title, Slips* slips) : m_slips(slips) {
    for (std::string& line : splitLines(text))
        if (!m_titles.empty()) {
            if (!trim(line).empty()) rows.emplace_back(*this, std::move(line));
        } else if (std::vector<std::string> cells = split(line, '\t'); std::ranges::any_of(
                       cells, [&](const std::string& cell) { return isTitle(cell, title); })) {
            m_titles = std::move(cells);
        }
    if (m_titles.empty()) throw DataError(noColumn(title));
    std::set<std::string_view> texts;
    for (const Row& row : rows)
        if (!texts.insert(row.text).second) row.leaveOut(twice);
}

std::size_t Sheet::column(std::string_view title) const {
    const auto isThis = [&](const std::string& cell) { return isTitle(cell, title); };
    const auto found = std::ranges::find_if(m_titles, isThis);
    if (found == m_titles.end()) throw DataError(noColumn(title));
    if (std::any_of(found + 1, m_titles.end(), isThis))
        addSlip(fmt::format("two columns are called '{}'", title));
    return static_cast<std::size_t>(found - m_titles.begin());
}

void Sheet::expectEachOnce(std::string_view title) const {
    std::set<std::string_view> cells;
    for (const Row& row : rows)
        if (const std::string_view cell = trim(row.cell(title)); !cell.empty() && !cells.insert(cell).second)
            row.leaveOut(fmt::format("{} '{}' {}", title, cell, twice));
}

void Sheet::addSlip(std::string slip) const {
    if (m_slips) addOnce(*m_slips, std::move(slip));
}
