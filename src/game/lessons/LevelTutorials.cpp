/*
 * Picks the lessons of a level when play begins, owns them while it lasts, and records on the
 * whiteboard which ones the player has had. Several can be under way at once: each waits in
 * `Lesson::later` until `anyLeads` finds no other leading. A win first lets each lesson record
 * itself and then clears them. Clearing without a win records nothing here, so the lessons come
 * again.
 */
#include "lessons/LevelTutorials.h"

#include "LevelMoments.h"
#include "content/AssetManager.h"
#include "lessons/BlockersTutorial.h"
#include "lessons/BoosterTutorial.h"
#include "lessons/ChibiTutorial.h"
#include "lessons/PickaxeTutorial.h"
#include "lessons/PineapplesTutorial.h"
#include "lessons/PowerUpTutorial.h"
#include "lessons/QuorbTutorial.h"
#include "player/ids/StoryIds.h"

namespace {

constexpr std::string_view CHIBI_TUTORIAL_NAME = "Rainbow Pearl";
constexpr int firstLevelWithPearls = 5;

using Make = std::unique_ptr<Lesson> (*)(LevelTutorials&, LevelManager&, const PieceTutorialData&);
template <class T>
std::unique_ptr<Lesson> make(LevelTutorials& lessons, LevelManager& level, const PieceTutorialData& entry) {
    return std::make_unique<T>(lessons, level, entry);
}
// The names must match `InGameName` in the JSON exactly. The three power-up names share one class,
// which tells them apart by the entry's `pieceType`.
constexpr std::pair<std::string_view, Make> lessonsByName[] = {
    {"Ball", make<QuorbTutorial>},
    {"Rocket", make<PowerUpTutorial>},
    {"Bomb", make<PowerUpTutorial>},
    {"TnT", make<PowerUpTutorial>},
    {"Pickaxe", make<PickaxeTutorial>},
    {"Pineapples", make<PineapplesTutorial>},
    {CHIBI_TUTORIAL_NAME, make<ChibiTutorial>},
};

// The name is part of the saved key, so renaming an entry makes its lesson count as not yet had.
std::string keyOf(std::string_view name) { return fmt::format("{}{}", ::keyOf(QUORB_TUTORIAL_SHOWN_), name); }

}  // namespace

LevelTutorials::LevelTutorials(Heart& game) : m_game(game) {}
LevelTutorials::~LevelTutorials() = default;

void LevelTutorials::begin() {
    // Comes before the connections, because `startLevel` searches this list. Nothing changes the
    // list afterwards, so pointers to its entries stay valid.
    loadTutorialsInfo();
    m_game.levelMoments.playBegins.connect(this, &LevelTutorials::startLevel);
    m_game.levelMoments.won.connect(this, &LevelTutorials::levelWon);
    m_game.levelMoments.cleared.connect(this, &LevelTutorials::clearTutorials);
    m_game.levelMoments.popupOpened.connect(*this, [this](LevelPopup which, SceneObject& popup) {
        if (which == LevelPopup::beforeLevel) BoosterTutorial::showWhenDue(m_game, popup);
    });
}

void LevelTutorials::loadTutorialsInfo() {
    m_piecesTutorialsData = balanceFrom<std::vector<PieceTutorialData>>(
        m_game.assetManager.GetDynamicTextAsset("Assets/Bundles/ItemsNamesAndTutorialText.json"))
                                .value_or(std::vector<PieceTutorialData>());
}

std::string LevelTutorials::textOf(std::string_view lesson, std::size_t place) const {
    const auto own = std::ranges::find(m_piecesTutorialsData, lesson, &PieceTutorialData::InGameName);
    return own != m_piecesTutorialsData.end() && place < own->Texts.size() ? own->Texts[place] : "";
}

bool LevelTutorials::IsQuorbLevelTutorialShown(std::string_view name) const {
    return m_game.whiteboard.valueOf(keyOf(name)) == 1;
}
void LevelTutorials::remember(std::string_view name) { m_game.whiteboard.SetKeyValue(keyOf(name), 1); }

// ---- A level's lessons --------------------------------------------------------------------------

void LevelTutorials::startLevel() {
    clearTutorials();
    LevelManager& level = *m_game.feature<LevelManager>();
    const PieceTutorialData* own =
        level.GameType() == CoreGameType::Regular ? findTutorialForCurrentLevel() : nullptr;
    if (own) {
        level.tools().forgetPress();  // the lesson comes first
        createRelevantTutorial(*own);
    }
    const auto pearl =
        std::ranges::find(m_piecesTutorialsData, CHIBI_TUTORIAL_NAME, &PieceTutorialData::InGameName);
    // The pearl's lesson isn't bound to one level: at level 7 it still starts if it hasn't been
    // recorded. The comparison with `own` keeps it from starting twice where it is also the
    // level's own lesson.
    if (pearl != m_piecesTutorialsData.end() && &*pearl != own &&
        !IsQuorbLevelTutorialShown(CHIBI_TUTORIAL_NAME) &&
        m_game.whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL) >= firstLevelWithPearls)
        createRelevantTutorial(*pearl);
    begin(Quorb::BlockersTutorial::CheckForTutorial(*this, level, m_piecesTutorialsData));
}

const PieceTutorialData* LevelTutorials::findTutorialForCurrentLevel() const {
    const int level = m_game.whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL);
    const auto found = std::ranges::find_if(m_piecesTutorialsData, [&](const PieceTutorialData& entry) {
        // Among several entries for the same level, the first in the JSON that the player hasn't
        // had is taken.
        return entry.TutorialLevelNum == level && !IsQuorbLevelTutorialShown(entry.InGameName);
    });
    return found == m_piecesTutorialsData.end() ? nullptr : &*found;
}

void LevelTutorials::createRelevantTutorial(const PieceTutorialData& entry) {
    m_game.progressMade("CreateTutorial", entry.InGameName);
    const auto row =
        std::ranges::find(lessonsByName, entry.InGameName, &std::pair<std::string_view, Make>::first);
    // An entry whose name isn't in the table starts nothing, though it has been reported above.
    if (row != std::end(lessonsByName)) begin(row->second(*this, *m_game.feature<LevelManager>(), entry));
}

void LevelTutorials::begin(std::unique_ptr<Lesson> lesson) {
    // The lesson is stored before it starts, so `anyLeads` can see it. When the vector grows, only
    // the pointers move, and callbacks that hold the lesson's `this` stay valid. Null means that
    // there is no lesson to begin.
    if (lesson) m_currentTutorials.emplace_back(std::move(lesson))->Start();
}

bool LevelTutorials::anyLeads(const Lesson* butThis) const {
    // Lessons that merely wait for their moment don't count. A lesson passes itself as `butThis`,
    // or its own lead would block its next step.
    return std::ranges::any_of(
        m_currentTutorials, [&](const auto& lesson) { return lesson.get() != butThis && lesson->leads(); });
}

void LevelTutorials::levelWon() {
    // `endWhithWon` and `onDestroy` mustn't begin or clear lessons, as that would change the
    // vector under these loops.
    for (const auto& lesson : m_currentTutorials) lesson->endWhithWon();
    clearTutorials();
}

void LevelTutorials::clearTutorials() {
    for (const auto& lesson : m_currentTutorials) lesson->onDestroy();
    m_currentTutorials.clear();
}
