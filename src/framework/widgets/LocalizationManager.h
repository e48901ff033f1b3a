#pragma once

#include "base/Event.h"
#include "device/SystemLanguage.h"
#include "files/Files.h"

#include <string>
#include <vector>

// The texts of the player's language. A key is the English text exactly as code and templates write it; what
// has no translation is shown as it is.
class LocalizationManager : public Tracked {
public:
    // The folders of language files, and the device's language.
    struct Sources {
        Path writableFolder;
        Path downloadedFolder;  // language files that came with newer content; may be missing
        SystemLanguage device = SystemLanguage::English;
        // A text of the balance data, "" when missing.
        std::function<std::string(std::string_view key)> balanceText;
    };
    explicit LocalizationManager(Sources sources);
    ~LocalizationManager() override;

    static LocalizationManager* instance;  // the first one made, until it is destroyed

    // The name of the language's text column.
    [[nodiscard]] const std::string& CurrentLanguage() const { return m_currentLanguage; }
    [[nodiscard]] std::string GetLocalizationText(std::string_view text) const;
    [[nodiscard]] bool IsLocalized(std::string_view text) const;
    void SetCurrentLanguage(int lang);  // an unknown language or the current one changes nothing
    // Called after texts have been downloaded or dropped. What is shown already stays as it is.
    void takeNewTexts() { load(); }
    [[nodiscard]] int GetCurrentSystemLanguage() const;
    [[nodiscard]] std::vector<int> SupportedLanguages() const;  // the languages that the player may choose

    // The text for a number of time units. Russian has forms of its own for one, for two to four, and for
    // many; other languages use the ordinary translation of the English text.
    [[nodiscard]] std::string ParseTimeUnitsString(std::int64_t count, std::string_view englishString) const;

    // The name of the letter forms that fonts use for a language, which is given by its text column. Chinese,
    // Japanese and Korean write some letters differently, and are also shown a little smaller. Empty for all
    // other languages.
    [[nodiscard]] static std::string glyphForms(std::string_view language);
    [[nodiscard]] bool reducesFont() const;

    Event<> OnLanguageChanged;

private:
    // A language's texts, and the table that finds the line of a text. A table fits only the lines that it
    // was made for, so both are always read from the same place.
    struct Texts {
        std::vector<std::string> lines;
        std::vector<std::int32_t> localizationIndeces;  // keys' hashes, ascending; entry i is for line i
        Texts() = default;
        Texts(std::string_view text, std::string_view table);
        [[nodiscard]] const std::string* find(std::int32_t hash) const;
    };
    void load();
    [[nodiscard]] Texts downloadedTexts() const;
    [[nodiscard]] const std::string* find(std::string_view text) const;

    Sources m_sources;
    std::string m_currentLanguage;
    Texts m_downloaded,
        m_builtIn;  // has the texts that the downloaded ones lack
};

// The one way in which code asks for a text.
struct L {
    static std::string t(std::string_view text);
};

namespace TextUtils {
std::string DecimalLiteralFormat(std::int32_t value);  // 950, "1.5K ", "2.3M "
}
