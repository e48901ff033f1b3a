#include "TemplateFaults.h"

#include "Languages.h"

#include "clips/Animation.h"
#include "text/Text.h"
#include "ui/Canvas.h"
#include "ui/ExitScreen.h"
#include "ui/Layout.h"
#include "ui/LocalizationManager.h"
#include "ui/LocalizationTextComponent.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// Numbers, and what code fills in, are the same in every language.
bool hasWords(std::string_view text) {
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    return std::ranges::adjacent_find(text, [&](char a, char b) { return isLetter(a) && isLetter(b); }) !=
           text.end();
}

// What a list that grows with its texts lies on; in its middle, and beside a button that closes it all.
float roomOn(const SceneObject& panel) {
    const SceneObject* close = panel.find("ButtonClose");
    if (!close) return panel.size().x;
    return std::min(panel.size().x, 2 * close->localPosition().x - close->size().x);
}

// A list gives its texts all the room they ask for, as long as it has so much itself.
bool fits(const Text& text) {
    const SceneObject* above = text.object().parent();
    const auto* list = above ? above->get<LayoutGroup>() : nullptr;
    if (!list || !text.object().get<LayoutElement>()) return text.fits();
    const SceneObject* around = above->parent();
    const glm::vec2 wanted = list->preferredSize(), room = above->size();
    return wanted.x <= (list->fitsWidth && around ? roomOn(*around) : room.x) &&
           (list->fitsHeight || wanted.y <= room.y);
}

}  // namespace

std::vector<std::string> faultsOf(const SceneObject& root, const Languages& languages) {
    std::vector<std::string> faults;
    for (const Animation* animation : root.getAllBelow<Animation>())
        for (std::string& fault : animation->looseEnds()) faults.push_back(std::move(fault));
    if (std::string fault = ExitScreen::faultOf(root); !fault.empty()) faults.push_back(std::move(fault));
    for (const LocalizationTextComponent* text : root.getAllBelow<LocalizationTextComponent>())
        if (hasWords(text->text()))
            if (const std::string missing = languages.lacking(text->text()); !missing.empty())
                faults.push_back(fmt::format("{}: '{}' has no{} in content/language", text->object().path(),
                    text->text(), missing.substr(1)));
    return faults;
}

std::vector<std::string> misfitsIn(SceneObject& root, const Languages& languages, const Asset<Font>& font) {
    std::vector<std::string> misfits;
    if (root.get<Canvas>()) root.setSize(Canvas::designedFor);  // on no screen is there less room
    for (auto* text : root.getAllBelow<Text>()) text->font = font;
    for (auto* text : root.getAllBelow<LocalizationTextComponent>()) {
        const std::string english = text->text();
        const float size = text->size;
        if (english.empty() || !fits(*text)) continue;
        for (const auto& [language, translation] : languages.translations(english)) {
            const std::string glyphForms = LocalizationManager::glyphForms(language);
            text->font = font->forLanguage(glyphForms);
            text->size = size - static_cast<float>(glyphForms.empty() ? 0 : text->CJKFontSizeReduction);
            text->setText(replaceEach(translation, "<br>", "\n"));
            if (!fits(*text))
                misfits.push_back(
                    fmt::format("{}: {} is too long: '{}'", text->object().path(), language, translation));
        }
        text->font = font;
        text->size = size;
        text->setText(english);
    }
    return misfits;
}
