#pragma once

#include "base/Event.h"
#include "device/SystemLanguage.h"
#include "files/Files.h"

#include <string>
#include <vector>

// The texts of the player's language. A key is the English text exactly as code and templates write it; what has no
// translation is shown as it is.
class LocalizationManager : public Tracked {
public:
    // Where language files lie and what the device speaks.
    struct Sources {
        Path writableFolder;
        Path downloadedFolder;  // of language files that came with newer content; may be missing
        SystemLanguage device = SystemLanguage::English;
        // A text of the balance data, "" when missing.
        std::function<std::string(std::string_view key)> balanceText;
    };
    explicit LocalizationManager(Sources sources);
    ~LocalizationManager() override;

    static LocalizationManager* instance;  // the first one made, until it goes

    // Name of its text column.
    [[nodiscard]] const std::string& CurrentLanguage() const { return m_currentLanguage; }
    [[nodiscard]] std::string GetLocalizationText(std::string_view text) const;
    [[nodiscard]] bool IsLocalized(std::string_view text) const;
    void SetCurrentLanguage(int lang);  // what is unknown or current already changes nothing
    void takeNewTexts() { load(); }     // others have come, or are gone; what is shown already stays as it is
    [[nodiscard]] int GetCurrentSystemLanguage() const;
    [[nodiscard]] std::vector<int> SupportedLanguages() const;  // that the player may choose

    // Russian has forms of its own for one, for two to four, and for many; other languages take the English text on to
    // their ordinary translation.
    [[nodiscard]] std::string ParseTimeUnitsString(std::int64_t count, std::string_view englishString) const;

    // Chinese, Japanese and Korean write some letters differently: for fonts, by the name of a text column. Their dense
    // letters are also shown a little smaller. Empty for all others.
    [[nodiscard]] static std::string glyphForms(std::string_view language);
    [[nodiscard]] bool reducesFont() const;

    Event<> OnLanguageChanged;

private:
    // A table finds the lines that were made with it, and no others: so both come from one place.
    struct Texts {
        std::vector<std::string> lines;
        std::vector<std::int32_t> localizationIndeces;  // ascending; the text of entry i is line i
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
        m_builtIn;  // what the first ones lack, as texts of another version do, the others have
};

// The one way in which code asks for a text.
struct L {
    static std::string t(std::string_view text);
};

namespace TextUtils {
std::string DecimalLiteralFormat(std::int32_t value);  // 950, "1.5K ", "2.3M "
}
