/*
 * Shows one toggle for each language that both the table and the template know, and switches the
 * game's texts when one is turned on. Show sets up the toggles, choose changes the language and
 * Hide follows after a short delay.
 */
#include "settings/LanguagesPopUp.h"

#include "content/AssetManager.h"
#include "scene/Scene.h"
#include "ui/Toggle.h"
#include "widgets/LocalizationManager.h"
#include "widgets/LocalizationTextComponent.h"

namespace {

// Links the names of the toggles in the template to the language numbers that LocalizationManager
// uses. A new language needs a row here and a toggle of that name.
constexpr std::pair<std::string_view, SystemLanguage> ToggleLanguageToSystemValueMapping[] = {
    {"ToggleEng", SystemLanguage::English},
    {"ToggleRussian", SystemLanguage::Russian},
    {"ToggleSpanish", SystemLanguage::Spanish},
    {"TogglePortuguese", SystemLanguage::Portuguese},
    {"ToggleFrench", SystemLanguage::French},
    {"ToggleDeutsch", SystemLanguage::German},
    {"ToggleTurkish", SystemLanguage::Turkish},
    {"ToggleItalian", SystemLanguage::Italian},
    {"ToggleKorean", SystemLanguage::Korean},
    {"ToggleJapanese", SystemLanguage::Japanese},
    {"ToggleChinaS", SystemLanguage::ChineseSimplified},
    {"ToggleChinaT", SystemLanguage::ChineseTraditional},
};

constexpr Seconds timeToSeeTheChoice = 0.4;

}  // namespace

// The result points into the table's string literals, so it stays valid for the whole run.
std::string_view LanguagesPopUp::buttonOf(SystemLanguage language) {
    const auto* found = std::ranges::find(
        ToggleLanguageToSystemValueMapping, language, &std::pair<std::string_view, SystemLanguage>::second);
    return found == std::end(ToggleLanguageToSystemValueMapping) ? "" : found->first;
}

void LanguagesPopUp::Show() {
    if (!open("Assets/Bundles/popup/languages", {{"CloseButton", [this] { Hide(); }}})) return;
    const LocalizationManager& texts = *LocalizationManager::instance;
    const std::vector<int> supported = texts.SupportedLanguages();
    for (const auto& [name, language] : ToggleLanguageToSystemValueMapping) {
        const auto number = static_cast<int>(language);
        SceneObject* row = m_ui->findBelow(name);
        auto* toggle = row ? row->get<Toggle>() : nullptr;
        // A row that the template lacks is skipped, and the other languages still work.
        if (!toggle) continue;
        row->setActive(std::ranges::find(supported, number) != supported.end());
        // Set quietly and before the handler is connected, so that marking the current language
        // does not count as a choice.
        toggle->setOnQuietly(number == texts.GetCurrentSystemLanguage());
        // A toggle that goes off is ignored; only the one that goes on names the new language.
        toggle->OnChange.connect(*this, [this, number](bool on) {
            if (on) choose(number);
        });
    }
}

void LanguagesPopUp::choose(int language) {
    LocalizationManager& texts = *LocalizationManager::instance;
    // Pressing the current language again neither reloads the texts nor closes the popup.
    if (language == texts.GetCurrentSystemLanguage()) return;
    texts.SetCurrentLanguage(language);
    m_ui->scene()->tweens().call(
        timeToSeeTheChoice, [this] { Hide(); }, this);
}

void LanguagesPopUp::Hide() {
    if (!m_ui) return;  // the player has closed the popup already
    IPopup::Hide();
    OnHide();
}
