#pragma once

#include "files/Files.h"

#include <map>
#include <string>
#include <vector>

// The texts of content/language: tables with the English text in the first column and a column for each language.
class Languages {
public:
    explicit Languages(const Path& content);

    // What the game reads: a file of lines for each language, and the table that finds a text's line.
    [[nodiscard]] std::map<Path, Bytes> files() const;

    // The languages in which this English text is missing, each with a comma before it; those without any text don't count.
    [[nodiscard]] std::string lacking(std::string_view english) const;
    [[nodiscard]] std::vector<std::string> faults() const;  // rows of the tables that lack a translation

private:
    struct Row {
        std::string english;
        std::map<std::string, std::string> translations;  // by language
    };
    std::map<std::int32_t, Row> m_rows;  // by the text's hash
    std::string m_own;                   // the column in which the texts themselves stand
    std::vector<std::string> m_languages;
};
