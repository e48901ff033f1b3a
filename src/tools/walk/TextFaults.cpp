#include "TextFaults.h"

#include "render/Visuals.h"
#include "scene/Scene.h"
#include "text/Text.h"
#include "ui/Canvas.h"
#include "ui/CanvasGroup.h"
#include "ui/Image.h"
#include "ui/RectMask.h"
#include "ui/Text.h"
#include "widgets/LocalizationManager.h"
#include "widgets/LocalizationTextComponent.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr float leastLetters = 20;       // the least size of letters on a screen of 1920 x 1080
constexpr std::size_t longestName = 20;  // a longer text is a sentence

struct Area {
    glm::vec2 low, high;
    [[nodiscard]] glm::vec2 size() const { return glm::max(high - low, glm::vec2(0)); }
    [[nodiscard]] bool isEmpty() const { return size().x < 1 || size().y < 1; }
    [[nodiscard]] Area with(const Area& other) const {
        return {glm::max(low, other.low), glm::min(high, other.high)};
    }
};

// Gives access to the layout of a text, which is protected: how its lines lie in its rectangle.
struct Lines : Text {
    static const TextLayout& of(const Text& text) {
        return (text.*&Lines::layout)(text.object(), text.object().size());
    }
};

struct Shown {
    const Text* text;
    const Canvas* canvas;
    bool inList = false;      // in a masked list, whose rows go on behind its edge
    std::vector<Area> lines;  // the visible parts of the lines on the screen, as high as small letters
};

class Reader {
public:
    explicit Reader(Scene& scene) : m_scene(scene), m_screen(scene.shared<Visuals>().screen) {}

    std::vector<std::string> read() {
        // A popup hides the texts behind it, so they aren't checked.
        for (Canvas* canvas : Canvas::all(m_scene)) {
            for (const Text* text : canvas->object().getAllBelow<Text>(SceneObject::Which::activeOnly))
                if (drawnBy(*text) == canvas) look(*text, *canvas);
            if (canvas->still()) break;
        }
        findOverlaps();
        return std::move(m_faults);
    }

private:
    static const Canvas* drawnBy(const Text& text) {
        const Canvas* canvas = text.object().getAbove<Canvas>();
        while (!canvas->hasOwnSorting() && canvas->object().parent()) {
            const auto* above = canvas->object().parent()->getAbove<Canvas>();
            if (!above) break;
            canvas = above;
        }
        return canvas;
    }

    template <class... Parts>
    void tell(const Text& text, fmt::format_string<Parts...> what, Parts&&... parts) {
        m_faults.push_back(fmt::format("{}: {}: '{}'", text.object().path(),
            fmt::format(what, std::forward<Parts>(parts)...), replaceEach(text.text(), "\n", "|")));
    }

    static bool isSeen(const Text& text) {
        if (text.text().empty() || text.colour().a < 0.1f || !text.enabled()) return false;
        for (const SceneObject* each = &text.object(); each; each = each->parent())
            if (const auto* group = each->get<CanvasGroup>(); group && group->alpha < 0.1f) return false;
        return true;
    }

    // The part of the screen in which masks let an object be seen.
    [[nodiscard]] Area windowOf(const SceneObject& object, const Canvas& canvas) const {
        Area window{{0, 0}, m_screen};
        for (const SceneObject* each = &object; each; each = each->parent())
            if (each->get<RectMask>()) {
                const auto corners = each->worldCorners();
                const glm::vec2 a = canvas.worldToScreen(corners[0]), b = canvas.worldToScreen(corners[2]);
                window = window.with({glm::min(a, b), glm::max(a, b)});
            }
        return window;
    }

    void look(const Text& text, const Canvas& canvas) {
        if (!isSeen(text)) return;
        const SceneObject& object = text.object();
        Shown shown{&text, &canvas, false, {}};
        const TextLayout& layout = Lines::of(text);
        const auto onScreen = [&](const glm::vec2& local) {
            return canvas.worldToScreen(object.toWorld(glm::vec3(local, 0)));
        };
        const auto areaOf = [&](const glm::vec2& low, const glm::vec2& high) {
            const glm::vec2 a = onScreen(low), b = onScreen(high);
            return Area{glm::min(a, b), glm::max(a, b)};
        };
        const Area window = windowOf(object, canvas);
        shown.inList = window.size() != m_screen;
        bool leaves = false;
        for (const TextLayout::Line& line : layout.lines) {
            const glm::vec2 at = line.at + object.lowerLeft();
            const Area all = areaOf(at, at + glm::vec2(line.width, layout.size * 0.5f));
            const Area seen = all.with(window);
            if (!seen.isEmpty()) shown.lines.push_back(seen);
            leaves |= all.low.x < -1 || all.high.x > m_screen.x + 1 || all.low.y < -1 ||
                      all.high.y > m_screen.y + 1;
        }
        if (shown.lines.empty()) return;
        if (leaves && !shown.inList) tell(text, "leaves the screen");
        // In a list the beginning of a sentence is enough, since a press on the row shows all of it.
        const bool begins = text.dots && shown.inList && toCodePoints(text.text()).size() > longestName;
        if (!layout.fits && !begins) tell(text, "{}", text.dots ? "is cut short" : "doesn't fit");
        const float scale =
            glm::length(onScreen({0, 1}) - onScreen({0, 0})) / Canvas::pointsPerUnit(m_screen);
        if (layout.size * scale < leastLetters)
            tell(text, "letters of {:.0f} instead of {:.0f}", layout.size * scale, text.size * scale);
        else if (layout.size < text.size * 0.6f)
            tell(text, "{:.0f} % of its size", 100 * layout.size / text.size);
        if (const SceneObject* cover = shown.inList ? nullptr : coverOf(text, canvas, shown.lines))
            tell(text, "lies behind {}", cover->path());
        readWords(text);
        m_shown.push_back(std::move(shown));
    }

    // The object that covers a text's letters; none if they can be seen.
    static const SceneObject* coverOf(
        const Text& text, const Canvas& canvas, const std::vector<Area>& lines) {
        constexpr float belowLine = -0.6f;  // below the line, where a g ends
        for (const Area& line : lines)
            for (const glm::vec2 part :
                {glm::vec2(0.1f, 0.5f), {0.5f, belowLine}, {0.5f, 0.9f}, {0.9f, 0.5f}}) {
                const SceneObject* hit = canvas.hit(line.low + line.size() * part);
                const auto* picture = hit ? hit->get<Image>() : nullptr;
                if (picture && picture->colour().a > 0.9f && comesAfter(*hit, text.object())) return hit;
            }
        return nullptr;
    }
    static bool comesAfter(const SceneObject& one, const SceneObject& other) {
        if (one.isBelow(other) || other.isBelow(one)) return false;
        const SceneObject *a = &one, *b = &other;
        while (!other.isBelow(*a->parent())) a = a->parent();
        while (b->parent() != a->parent()) b = b->parent();
        return a->siblingIndex() > b->siblingIndex();
    }

    void readWords(const Text& text) {
        const std::string& words = text.text();
        if (const std::size_t open = words.find('{'); words.find('}', open) != words.npos)
            tell(text, "isn't filled in");
        const auto& language = *LocalizationManager::instance;
        const std::string key = replaceEach(words, "\n", "<br>");
        const bool isTyped = dynamic_cast<const ExplicitTextComponent*>(&text);
        if (!isTyped && language.CurrentLanguage() != "Text" && language.IsLocalized(key) &&
            language.GetLocalizationText(key) != words)
            tell(text, "is English");
        for (const char32_t letter : toCodePoints(words))
            if (letter > U' ' && !text.advance(letter)) {
                tell(text, "letter {:x} is unknown", static_cast<std::uint32_t>(letter));
                break;
            }
    }

    void findOverlaps() {
        std::erase_if(m_shown, [](const Shown& each) {  // short texts are left out: badges lie on numbers
            return each.inList || each.text->text().size() < 4;
        });
        for (std::size_t i = 0; i < m_shown.size(); ++i)
            for (std::size_t k = i + 1; k < m_shown.size() && m_shown[k].canvas == m_shown[i].canvas; ++k)
                for (const Area& line : m_shown[i].lines)
                    if (std::ranges::any_of(m_shown[k].lines, [&](const Area& other) {
                            const glm::vec2 both = line.with(other).size();
                            return both.x > 2 && both.y > 0.2f * std::min(line.size().y, other.size().y);
                        })) {
                        tell(*m_shown[i].text, "lies on '{}'", m_shown[k].text->text());
                        break;
                    }
    }

    Scene& m_scene;
    glm::vec2 m_screen;
    std::vector<Shown> m_shown;
    std::vector<std::string> m_faults;
};

}  // namespace

std::vector<std::string> textFaults(Scene& scene) { return Reader(scene).read(); }
