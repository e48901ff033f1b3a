#pragma once

#include "files/Files.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// The texts of content/language: tables with the English text in the first column and a column for each
// further language. A new text is written in all languages of its table. Translations into other languages
// are in translations/, in a file for each language. English has such a file, too: it has better words for
// texts that code must keep as they are.
class Languages {
public:
    explicit Languages(const Path& content);

    // The files that the game reads: one with the lines of each language, and a table that finds the line of
    // a text.
    [[nodiscard]] std::map<Path, Bytes> files() const;

    // Returns the languages of the tables into which this English text isn't translated, each with a comma
    // before it.
    [[nodiscard]] std::string lacking(std::string_view english) const;
    [[nodiscard]] std::vector<std::string> faults() const;  // rows of the tables that lack a translation

    // Texts that the translators still have to translate. They don't stop the build, because players read
    // English until then.
    [[nodiscard]] std::string untranslated(std::string_view english) const;  // lists languages like `lacking`
    [[nodiscard]] std::vector<std::string> leftToDo() const;

    // The text's translations by language, without English.
    [[nodiscard]] std::map<std::string, std::string> translations(std::string_view english) const;

private:
    struct Row {
        std::string english;
        std::map<std::string, std::string> translations;  // by language
        bool written = false;  // in a table of the game's makers, not only in the translators' files
        bool dialog = true;    // used only in scenes
    };
    void read(const Path& file, std::set<std::string>& languages, bool translated);
    [[nodiscard]] std::string lacking(std::string_view english, const std::set<std::string>& languages) const;

    std::map<std::int32_t, Row> m_rows;  // by the text's hash
    std::string m_own;                   // the name of the first column: the language of the texts themselves
    std::set<std::string> m_written, m_translated;
};
