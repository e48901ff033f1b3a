#include "TemplateFaults.h"

#include "Languages.h"

#include "clips/Animation.h"
#include "text/Text.h"
#include "ui/Canvas.h"
#include "ui/ExitScreen.h"
#include "ui/Image.h"
#include "ui/Layout.h"
#include "ui/LocalizationManager.h"
#include "ui/LocalizationTextComponent.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// Whether a text has words that need translations. Numbers don't, nor do the places that code fills in.
bool hasWords(std::string_view text) {
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    return std::ranges::adjacent_find(text, [&](char a, char b) { return isLetter(a) && isLetter(b); }) !=
           text.end();
}

// Whether a text fits into its place. If it is in a list that grows with its texts, the whole list has to
// fit.
bool fits(const Text& text) {
    const SceneObject* above = text.object().parent();
    auto* list = above ? above->get<LayoutGroup>() : nullptr;
    if (!list || !text.object().get<LayoutElement>()) return text.fits();
    if (list->givesWay) {
        list->layOutNow();
        return text.fits();
    }
    const SceneObject* around = above->parent();
    const glm::vec2 wanted = list->preferredSize(), room = above->size();
    return wanted.x <= (list->fitsWidth && around ? around->size().x : room.x) &&
           (list->fitsHeight || wanted.y <= room.y);
}

struct Area {
    const SceneObject* object;
    glm::vec2 low, high;
    [[nodiscard]] bool meets(const Area& other) const {
        constexpr float little = 4;
        return glm::all(
            glm::greaterThan(glm::min(high, other.high) - glm::max(low, other.low), glm::vec2(little)));
    }
};

// The area that an object covers. It is a little smaller than the object, because pictures have clear
// corners.
Area areaOf(const SceneObject& root, const SceneObject& object) {
    constexpr float clear = 0.08f;
    const auto at = [&](float part) {
        return glm::vec2(root.toLocal(object.toWorld({object.lowerLeft() + object.size() * part, 0})));
    };
    const glm::vec2 a = at(clear), b = at(1 - clear);
    return {&object, glm::min(a, b), glm::max(a, b)};
}

bool isPicture(const Image& image, std::initializer_list<std::string_view> keys) {
    return image.sprite() && std::ranges::any_of(keys,
                                 [&](std::string_view key) { return image.sprite()->key().ends_with(key); });
}

// Whether the picture shows a thing, and isn't just a background.
bool isThing(const Image& image) {
    constexpr float leastGround = 1000;
    return image.sprite() && !isPicture(image, {"ui/glow"}) &&
           glm::all(glm::lessThan(image.object().size(), glm::vec2(leastGround)));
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
    if (root.get<Canvas>()) root.setSize(Canvas::designedFor);  // no screen has less room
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

std::vector<std::string> collisionsIn(SceneObject& root) {
    std::vector<std::string> collisions;
    if (!root.get<Canvas>()) return collisions;
    for (const glm::vec2 screen : {glm::vec2(1920, 1080), {2400, 1080}, {1920, 1440}}) {
        root.setSize(screen);
        for (auto* group : root.getAllBelow<LayoutGroup>(SceneObject::Which::activeOnly)) group->layOutNow();
        const std::vector<Image*> images = root.getAllBelow<Image>(SceneObject::Which::activeOnly);
        for (const Image* free : images) {
            if (!isPicture(*free, {"ui/counter", "ui/round-close"})) continue;
            const SceneObject& object = free->object();
            const auto covers = std::ranges::find_if(images, [&](const Image* other) {
                return isThing(*other) && !other->object().isBelow(object) &&
                       !object.isBelow(other->object()) &&
                       areaOf(root, other->object()).meets(areaOf(root, object));
            });
            if (covers != images.end())
                collisions.push_back(fmt::format("{} and {} lie on each other on a screen of {} x {}",
                    object.path(), (*covers)->object().path(), screen.x, screen.y));
        }
    }
    return collisions;
}
