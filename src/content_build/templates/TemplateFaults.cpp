#include "templates/TemplateFaults.h"

#include "TableFile.h"
#include "tables/Languages.h"

#include "AssetStore.h"
#include "clips/Animation.h"
#include "content/CanvasSetup.h"
#include "popups/ExitScreen.h"
#include "render/SoftCut.h"
#include "scene/Template.h"
#include "text/Text.h"
#include "ui/Canvas.h"
#include "ui/Image.h"
#include "ui/Layout.h"
#include "widgets/LocalizationManager.h"
#include "widgets/LocalizationTextComponent.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>

namespace {

// Whether a text has words that need translations. Numbers don't, nor do the places that code fills in.
bool hasWords(std::string_view text) {
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    return std::ranges::adjacent_find(text, [&](char a, char b) { return isLetter(a) && isLetter(b); }) !=
           text.end();
}

// Whether a text fits into its place. If it is in a list that grows with its texts, the whole list
// has to fit.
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

// Whether a translation fits where the game shows `place`. Scripts with dense letters are shown a little
// smaller there.
bool hasRoom(Text& place, const std::string& translation, const std::string& language,
    const Asset<Font>& font, int smallerIfDense) {
    const std::string glyphForms = LocalizationManager::glyphForms(language);
    const float size = place.size;
    place.font = font->forLanguage(glyphForms);
    place.size -= static_cast<float>(glyphForms.empty() ? 0 : smallerIfDense);
    place.setText(replaceEach(translation, "<br>", "\n"));
    const bool result = fits(place);
    place.font = font;
    place.size = size;
    return result;
}

Misfit misfitOf(const Languages::Wording& translation, std::string where) {
    return {fmt::format("{}: '{}'", translation.place, translation.text), std::move(where)};
}

// A place on the screen where code shows the texts in a column of a table.
struct PlaceInStory {
    std::string_view table, column;
    std::string_view shownBy, path, what;
    bool mayShrink = true;  // letters of a dialog that change their size from line to line look odd
};
constexpr PlaceInStory placesInStory[] = {
    {"language/story-1.tsv", Languages::own, "CanvasDialog01", "bg_text/Text", "a dialog", false},
    {"language/story-2.tsv", Languages::own, "CanvasDialog01", "bg_text/Text", "a dialog", false},
    {"language/story-3.tsv", Languages::own, "CanvasDialog01", "bg_text/Text", "a dialog", false},
    {"language/island.tsv", Languages::own, "CanvasBuble", "ParentHolder/BubleStage/Text", "a speech bubble"},
    {"quests.tsv", "title", "questStripes/QuestHolder01", "TextMission", "a quest's title"},
    {"quests.tsv", "title", "questStripes/QuestHolder02", "TextMission", "a quest's title"},
    {"quests.tsv", "title", "questStripes/QuestHolder04", "TextMission", "a quest's title"},
    {"quests.tsv", "title", "NewTask", "NewTask01/TextHolder/TextMission", "a quest's title"},
    {"inventory.tsv", "name", "questStripes/InventoryInfo", "BubleStage/TextHeader", "the name of a thing"},
    {"inventory.tsv", "description", "questStripes/InventoryInfo", "BubleStage/Text",
        "what is said of a thing"},
};

struct Area {
    const SceneObject* object;
    glm::vec2 low, high;
    [[nodiscard]] bool meets(const Area& other) const {
        constexpr float little = 4;
        return glm::all(
            glm::greaterThan(glm::min(high, other.high) - glm::max(low, other.low), glm::vec2(little)));
    }
};

// The area that an object covers. It is a little smaller than the object, because pictures have
// clear corners.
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

// What takes the presses of the whole screen changes much of the picture, and may not come or go with a cut.
std::string cutIn(const SceneObject& root) {
    const auto* canvas = root.get<Canvas>();
    if (!canvas || (canvas->sortingLayer() != POPUPS_LAYER && canvas->sortingLayer() != OVER_POPUPS_LAYER))
        return {};
    for (const Image* image : root.getAllBelow<Image>()) {
        if (!image->takesPresses() || glm::any(glm::lessThan(image->object().size(), Canvas::designedFor)))
            continue;
        bool soft = false, comesLater = false;
        for (const SceneObject* object = &image->object(); object && !soft && !comesLater;
             object = object->parent()) {
            soft = object->get<SoftCut>() != nullptr;
            comesLater = !object->activeSelf();
        }
        // What isn't seen only takes presses, and a popup's canvas is soft itself.
        if (soft || image->colour().a == 0 || (!comesLater && canvas->isPopup())) continue;
        return fmt::format("{}: covers the screen with a cut: it needs a SoftCut", image->object().path());
    }
    return {};
}

}  // namespace

std::vector<std::string> faultsOf(const SceneObject& root, const Languages& languages) {
    std::vector<std::string> faults;
    for (const Animation* animation : root.getAllBelow<Animation>())
        for (std::string& fault : animation->looseEnds()) faults.push_back(std::move(fault));
    if (std::string fault = ExitScreen::faultOf(root); !fault.empty()) faults.push_back(std::move(fault));
    if (std::string fault = cutIn(root); !fault.empty()) faults.push_back(std::move(fault));
    for (const LocalizationTextComponent* text : root.getAllBelow<LocalizationTextComponent>())
        if (hasWords(text->text()))
            if (const std::string missing = languages.lacking(text->text()); !missing.empty())
                faults.push_back(fmt::format("{}: '{}' has no{} in content/language", text->object().path(),
                    text->text(), missing.substr(1)));
    return faults;
}

std::vector<Misfit> misfitsIn(SceneObject& root, const Languages& languages, const Asset<Font>& font) {
    std::vector<Misfit> misfits;
    if (root.get<Canvas>()) root.setSize(Canvas::designedFor);  // no screen has less room
    for (auto* text : root.getAllBelow<Text>()) text->font = font;
    for (auto* text : root.getAllBelow<LocalizationTextComponent>()) {
        const std::string english = text->text();
        if (english.empty() || !fits(*text)) continue;
        for (const auto& [language, translation] : languages.translations(english))
            if (!hasRoom(*text, translation.text, language, font, text->CJKFontSizeReduction))
                misfits.push_back(misfitOf(translation, text->object().path()));
        text->setText(english);
    }
    return misfits;
}

std::vector<Misfit> misfitsInStory(
    AssetStore& store, const Path& content, const Languages& languages, const Asset<Font>& font) {
    // Players give names of up to 12 letters, and no letter is wider.
    const auto withNames = [](const std::string& text) {
        static const std::regex name(R"(\$\w+\$)");
        return std::regex_replace(text, name, "WWWWWWWWWWWW");
    };
    std::vector<Misfit> misfits;
    for (const auto& [table, column, shownBy, path, what, mayShrink] : placesInStory) {
        const std::vector<std::string> rows = splitLines(readTableFile(content / table).value_or(""));
        const std::string key = fmt::format("Assets/Bundles/Quest/{}", shownBy);
        if (rows.empty() || !store.has(key)) continue;  // content without a story
        const Asset<Template> made = store.load<Template>(key);
        if (!made) continue;  // it can't be read, which has been said
        if (made->root().get<Canvas>()) made->root().setSize(Canvas::designedFor);
        auto* place = made->root().find<Text>(path);
        if (!place) throw DataError(fmt::format("{} lacks the text '{}'", key, path));
        if (!mayShrink) place->leastSize = 0;
        const std::size_t at = columnOf(column, rows[0], table);
        for (std::size_t i = 1; i < rows.size(); ++i) {
            const std::vector<std::string> cells = split(rows[i], '\t');
            if (at >= cells.size()) continue;
            auto wordings = languages.translations(cells[at]);
            wordings.try_emplace(std::string(Languages::own),
                Languages::Wording{cells[at], fmt::format("{}:{}", Path(table).filename().string(), i + 1)});
            for (const auto& [language, wording] : wordings)
                if (!hasRoom(*place, withNames(wording.text), language, font, 0))
                    misfits.push_back(misfitOf(wording, std::string(what)));
        }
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
