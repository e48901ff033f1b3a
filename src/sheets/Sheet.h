#pragma once

#include "data/Json.h"
#include "text/Text.h"

#include <fmt/format.h>

// A table of tab-separated cells, in which designers keep the game's balance. Columns
// are found by their titles; a missing one throws DataError.
class Sheet {
public:
    // The titles stand in the first line that has `title` in it.
    Sheet(std::string_view text, std::string_view title);
    Sheet(const Sheet&) = delete;
    Sheet& operator=(const Sheet&) = delete;

    class Row {
    public:
        Row(const Sheet& sheet, std::string line)
            : text(std::move(line)), m_sheet(sheet), m_cells(split(text, '\t')) {}

        [[nodiscard]] std::string_view cell(std::string_view title) const {
            const std::size_t place = m_sheet.column(title);
            return place < m_cells.size() ? std::string_view(m_cells[place]) : std::string_view();
        }
        template <class Number>
        [[nodiscard]] std::optional<Number> number(std::string_view title) const {
            return numberFrom<Number>(cell(title));
        }
        template <class Number>
        [[nodiscard]] Number needed(std::string_view title) const {
            if (const std::optional<Number> number = this->number<Number>(title)) return *number;
            fail(fmt::format("'{}' is '{}', no number", title, cell(title)));
        }
        [[noreturn]] void fail(std::string_view problem) const {
            throw DataError(fmt::format("{}: '{}'", problem, text));
        }
        [[nodiscard]] bool holds(std::string_view words) const { return text.find(words) != text.npos; }

        const std::string text;

    private:
        const Sheet& m_sheet;
        std::vector<std::string> m_cells;
    };

    [[nodiscard]] std::size_t column(std::string_view title) const;

    std::vector<Row> rows;  // below the titles

private:
    std::vector<std::string> m_titles;
};
