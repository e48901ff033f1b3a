#pragma once

#include "files/Files.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// The texts of content/language: tables with the English text in the first column and a column for
// each language. Whoever writes a text writes it in the languages of its table; its other
// translations lie in translations/, a file for each language. English has such a file, too, for
// texts that code must keep as they are and that players should read in better words.
class Languages {
public:
    explicit Languages(const Path& content);

    // What the game reads: a file of lines for each language, and the table that finds a text's line.
    [[nodiscard]] std::map<Path, Bytes> files() const;

    // The languages in which this English text is missing, each with a comma before it. Languages
    // without any text don't count.
    [[nodiscard]] std::string lacking(std::string_view english) const;
    [[nodiscard]] std::vector<std::string> faults() const;  // rows of the tables that lack a translation

    // What is left to the translators. Until then players read English, so it doesn't stop the
    // build.
    [[nodiscard]] std::string untranslated(std::string_view english) const;  // as `lacking`
    [[nodiscard]] std::vector<std::string> leftToDo() const;

    // The text's translations by language, without English.
    [[nodiscard]] std::map<std::string, std::string> translations(std::string_view english) const;

private:
    struct Row {
        std::string english;
        std::map<std::string, std::string> translations;  // by language
        bool written = false;                             // by those who make the game, not by translators
        bool dialog = true;                               // used in scenes alone
    };
    void read(const Path& file, std::set<std::string>& languages, bool translated);
    [[nodiscard]] std::string lacking(std::string_view english, const std::set<std::string>& languages) const;

    std::map<std::int32_t, Row> m_rows;  // by the text's hash
    std::string m_own;                   // the column in which the texts themselves stand
    std::set<std::string> m_written, m_translated;
};
