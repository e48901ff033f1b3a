/*
 * Shows a translated text, sizes the bubble to fit it, and puts the bubble where it hides as
 * little as possible of what the caller wants seen. `say` stores the text and a function that
 * returns the places to keep clear. `write` can therefore run again when the language changes, and
 * `lateFrame` can ask for the places anew and move the bubble after them. A separate small
 * component tells the level when the lesson's display comes and goes.
 */
#include "lessons/TutorialBubble.h"

#include "content/AssetManager.h"
#include "device/Device.h"
#include "level/LevelManager.h"
#include "popups/PopupCloseCtrl.h"
#include "ui/Canvas.h"
#include "ui/Text.h"
#include "widgets/LocalizationManager.h"

namespace {

struct Area {
    glm::vec2 min, max;
    [[nodiscard]] glm::vec2 middle() const { return (min + max) / 2.f; }
    [[nodiscard]] float shared(const Area& other) const {
        // For (0, 0) to (10, 10) and (6, 8) to (20, 20) this gives 4 by 2, so 8 is shared. Both
        // sides must be tested: areas apart in both directions give two negative numbers, whose
        // product would be positive.
        const glm::vec2 both = glm::min(max, other.max) - glm::max(min, other.min);
        return both.x > 0 && both.y > 0 ? both.x * both.y : 0;
    }
};

// The part of the canvas that something covers, in units from the canvas's middle.
Area areaOf(const Canvas& canvas, const Bounds& world) {
    const glm::vec2 a = canvas.screenToLocal(canvas.worldToScreen(world.min));
    const glm::vec2 b = canvas.screenToLocal(canvas.worldToScreen(world.max));
    // The corners may change sides on the way to the canvas, so the smaller and larger values are
    // sorted out for each axis.
    return {glm::min(a, b), glm::max(a, b)};
}
std::vector<Area> areasOf(const SceneObject& bubble, const TutorialBubble::Places& places) {
    std::vector<Area> areas;
    const auto* canvas = bubble.get<Canvas>();
    if (!canvas || !places) return areas;
    for (const Bounds& each : places()) areas.push_back(areaOf(*canvas, each));
    return areas;
}
Area safeAreaOf(const Canvas& canvas, Scene& scene) {
    const ScreenArea& safe = scene.shared<ShownScreen>().safeArea;
    return {canvas.screenToLocal({safe.x, safe.y}),
        canvas.screenToLocal({safe.x + safe.width, safe.y + safe.height})};
}

}  // namespace

void TutorialBubble::wake() {
    if (LocalizationManager* languages = LocalizationManager::instance)
        languages->OnLanguageChanged.connect(this, &TutorialBubble::write);
}

void TutorialBubble::say(std::string_view text, Places keepsClearOf) {
    m_text = text;
    m_keepsClearOf = std::move(keepsClearOf);
    write();
}

void TutorialBubble::write() {
    constexpr float aroundText = 64;  // the room above and below the text together
    constexpr float leastHeight = 150;
    SceneObject* stage = object().find("BubleStage");
    Text* shown = stage ? stage->find<Text>("Text") : nullptr;
    if (!shown || m_text.empty()) return;
    shown->setText(L::t(m_text));
    // A text 60 high gives 124, which is raised to 150; one 120 high gives 184.
    const float height = shown->preferredSize(shown->object().size().x).y + aroundText;
    stage->setSize({stage->size().x, std::max(leastHeight, height)});
    place();
}

void TutorialBubble::lateFrame() {
    constexpr float noticeable = 12;
    const std::vector<Area> kept = areasOf(object(), m_keepsClearOf);
    // Only the first place is watched, and small movements are ignored. Otherwise the search in
    // `place` would run in each frame and the bubble would tremble along.
    const bool moved = !kept.empty() && glm::distance(kept.front().middle(), m_first) > noticeable;
    if (moved || m_room != object().size()) place();
}

void TutorialBubble::place() {
    m_room = object().size();
    SceneObject& stage = object().need("BubleStage");
    const std::vector<Area> kept = areasOf(object(), m_keepsClearOf);
    if (kept.empty()) return stage.setAnchoredPosition({0, 0});
    m_first = kept.front().middle();

    // Tries places all over the screen, and takes the one where the bubble covers least. Among equally good
    // places it takes the nearest to the first one.
    constexpr float step = 24, toEdge = 36, around = 26;
    const glm::vec2 half = stage.size() / 2.f;
    const Area screen = safeAreaOf(object().need<Canvas>(), scene());
    // These are limits for the bubble's middle. With a bubble 300 wide on a screen from -540 to
    // 540, x runs from -354 to 354, which gives 30 columns. If the bubble is too large, the loops
    // don't run and it stays at (0, 0).
    const glm::vec2 low = screen.min + half + toEdge, high = screen.max - half - toEdge;
    glm::vec2 best{0, 0};
    std::pair least{std::numeric_limits<float>::max(), std::numeric_limits<float>::max()};
    for (float x = low.x; x <= high.x; x += step)
        for (float y = low.y; y <= high.y; y += step) {
            const glm::vec2 at{x, y};
            float covered = 0;
            for (const Area& each : kept) covered += each.shared({at - half - around, at + half + around});
            // Pairs compare the covered area first, so a place that covers nothing at distance 300
            // beats one that covers 10 at distance 50.
            const std::pair cost{covered, glm::distance(at, m_first)};
            if (cost < least) {
                least = cost;
                best = at;
            }
        }
    stage.setAnchoredPosition(best);
}

void TutorialBubble::showPicture(std::string_view name) {
    SceneObject* holder = object().find("BubleStage/TileRed");
    const Heart* game = Heart::of(scene());
    if (!holder || !game) return;
    // The text is emptied only once the picture exists, so a failed load leaves the words to read.
    // Call this after `say`, which would write the text again.
    if (!game->assetManager.instantiate(fmt::format("Assets/Bundles/Quest/TutorialBlocker/{}", name), holder))
        return;
    if (Text* text = object().find<Text>("BubleStage/Text")) text->setText("");
}

void TutorialBubble::onPress(std::function<void()> goOn) {
    constexpr float unseen = 0.3f;
    for (const char* part : {"Button", "BubleStage/Next"})
        if (SceneObject* shown = object().find(part)) shown->setActive(true);
    auto* answers = object().get<PopupCloseCtrl>();
    // An existing close control is reused and its handler set anew, so that a press leads to
    // `goOn`.
    if (!answers) answers = &object().add<PopupCloseCtrl>();
    answers->TimeToDestorySec = unseen;
    answers->SetCloseHandle([goOn = std::move(goOn)](PopupCloseCtrl&, const ButtonEventHandler&) { goOn(); });
}

void LevelTutorialUIExistence::wake() {
    // A bubble can also open where there is no level, for instance from `PointedOut`, so the level
    // may be null.
    if (LevelManager* level = LevelManager::of(scene())) level->OnTutorialUICreated();
}
void LevelTutorialUIExistence::destroy() {
    if (LevelManager* level = LevelManager::of(scene())) level->OnTutorialUIDestroyed();
}
