/*
 * Leads the game through its quests by trying a fixed list of decisions at short random intervals.
 * `frame` attaches the robot to the current game and calls `cycle` when the wait is over. Each
 * cycle first checks for the end of the story and for a scene that hangs, and then takes the first
 * decision that returns true. Events of the quests feed the counters and the active step on which
 * both checks rest. The counters belong to the robot and survive a reload of the game.
 */
#include "QAQuestAutoTesting.h"

#include "Feature.h"
#include "base/Log.h"
#include "leagues/LegendaryArenaController.h"
#include "meta/MetaGame.h"
#include "quests/QuestsManager.h"
#include "ui/Canvas.h"
#include "ui/Text.h"
#include "ui/Toggle.h"
#include "widgets/ClickButton.h"
#include "widgets/KeyBoardPluginComponent.h"

#include <fmt/format.h>

#include <fstream>

using enum WhiteboardPredefinedId;

namespace {

constexpr std::string_view dialogs[] = {"CanvasSplit01", "CanvasSplit02", "CanvasDialog01"};
// Screens on which the robot doesn't press random buttons. Either one of its decisions handles them, or
// another robot does.
constexpr std::string_view haveTheirOwn[] = {"MetaGameUIv4(Clone)", "QuestPopupV4(Clone)",
    "CanvasChangeItem(Clone)", "CanvasInsertName(Clone)", "CanvasSkipButton(Clone)", "levelUICurrent",
    "MainLUI(Clone)", "IpadMainLUI(Clone)"};

}  // namespace

const QAQuestAutoTesting::Decision QAQuestAutoTesting::decisions[] = {&QAQuestAutoTesting::stay,
    &QAQuestAutoTesting::playArena, &QAQuestAutoTesting::followMapLesson, &QAQuestAutoTesting::openQuests,
    &QAQuestAutoTesting::answerScreen, &QAQuestAutoTesting::chooseQuest, &QAQuestAutoTesting::chooseLook,
    &QAQuestAutoTesting::writeName};

void QAQuestAutoTesting::start() {
    m_finger.emplace(Heart::of(scene())->engine,
        RobotFinger::Habits{{"ButtonCoins", "ButtonLives", "ButtonStars", "ButtonInfo", "ButtonChallenge",
                                "ButtonInfoChallenge"},
            "ButtonClose"});
    // The seed is read only here, so it has to be set before the robot starts.
    if (m_chance) m_finger->random.seed(*m_chance);
    m_finger->OnPress.connect(*this, [this](const SceneObject& pressed) { OnPress(pressed); });
}

void QAQuestAutoTesting::begin(Heart& game) {
    m_game = game;
    // A step that was active before the reload is forgotten. The watch rests until the new game
    // starts a step.
    m_activeQuestID = -1;
    game.whiteboard.GetData(QUEST_DAY)->OnValueChange.connect(
        *this, [this](WhiteboardData&, const WhiteBoardEventArgs&) { ++m_chapters; });
    auto* quests = game.feature<QuestsManager>();
    if (!quests) return;
    quests->OnQuestStepStarted.connect(*this, [this](int id, int step, int) { StartQuest(id, step); });
    quests->OnQuestEnded.connect(*this, [this](int) { ++m_quests; });
    quests->OnQuestStepEnded.connect(*this, [this](int id, int step) {
        // Between two steps no quest is active, so time that passes there doesn't count as
        // hanging.
        m_activeQuestID = -1;
        OnStep(id, step);
    });
}

void QAQuestAutoTesting::frame() {
    Heart* const game = Heart::of(scene());
    if (!game) return;
    if (m_game != game) begin(*game);
    m_time += scene().clock().frame();
    if (m_time >= m_currentWaitLimit) cycle(*game);
}

void QAQuestAutoTesting::cycle(Heart& game) {
    // Both checks come before the decisions, since the loop below returns as soon as one of them
    // succeeds.
    checkEnd(game);
    watchQuest(game);
    m_time = 0;
    m_currentWaitLimit = m_finger->random.range(85, 300) / 100.0;
    for (const Decision decision : decisions)
        if ((this->*decision)()) return;
}

SceneObject* QAQuestAutoTesting::shown(std::string_view popup) const {
    return scene().find(std::string(popup) + "(Clone)");
}

// ---- Decisions ----------------------------------------------------------------------------------

bool QAQuestAutoTesting::stay() {
    // If the button can't be pressed, this returns false and the other decisions get their turn.
    if (shown("Quit")) return m_finger->clickButton("ButtonNo");
    return shown("Synchronization") && m_finger->clickButton("KeepCurrGameBtn");
}

// Plays in the arena, which opens after the last level. Quests that are left come first.
bool QAQuestAutoTesting::playArena() {
    const auto* arena = m_game->feature<LegendaryArenaController>();
    if (!arena || !arena->IsActive()) return false;
    if (shown("playPopupLegendary")) return m_finger->clickButton("ButtonPlay");
    return m_game->feature<QuestsManager>()->NoMoreQuests() && m_finger->clickButton("ButtonLegendary");
}

// Presses a random button in a popup, a dialog or another screen in front. After several presses on the same
// screen the robot goes back.
bool QAQuestAutoTesting::answerScreen() {
    constexpr int patience = 6;
    for (const Canvas* canvas : Canvas::all(scene())) {
        SceneObject& screen = canvas->object();
        if (std::ranges::find(haveTheirOwn, screen.name()) != std::end(haveTheirOwn)) continue;
        // A screen without anything to press doesn't end the search. The next canvas is tried.
        if (!m_finger->randomClickChild(&screen)) continue;
        m_answers = m_answered == &screen ? m_answers + 1 : 0;
        m_answered = screen;
        // The count is 0 at the first press on a screen, so the robot goes back after the sixth
        // press, the twelfth and so on. While a dialog shows words it doesn't go back, because
        // repeated presses are how it reads on.
        if (m_answers % patience == patience - 1 && wordsOfDialogs().empty()) goBack();
        return true;
    }
    return false;
}

void QAQuestAutoTesting::goBack() {
    Input& input = m_game->engine.input;
    input.pressKey(Key::back);
    input.releaseKey(Key::back);
}

bool QAQuestAutoTesting::followMapLesson() {
    if (!scene().find("AreasMapTutorial")) return false;
    if (!m_finger->clickButton("badgeArea06")) m_finger->clickButton("ButtonMap");
    // The lesson takes the turn even if neither button could be pressed, so no other decision
    // interferes with it.
    return true;
}

// Opens the quests in most cases. Now and then it does nothing, so that the robot tries other things on
// the island.
bool QAQuestAutoTesting::openQuests() {
    return m_finger->random.range(0, 5) > 0 && !MetaGame::of(scene())->IsPlayingQuest() &&
           m_finger->clickButton("ButtonQuest");
}

bool QAQuestAutoTesting::chooseQuest() {
    const SceneObject* popup = shown("QuestPopupV4");
    if (!popup) return false;
    // Only buttons below PanelHolder are candidates, not the others of the popup.
    m_finger->randomClickChild(popup->findBelow("PanelHolder"));
    return true;
}

// Tries all looks one after another, then chooses any.
bool QAQuestAutoTesting::chooseLook() {
    const SceneObject* popup = shown("CanvasChangeItem");
    if (!popup) return false;
    const std::vector<Toggle*> looks = popup->getAllBelow<Toggle>(SceneObject::Which::activeOnly);
    if (m_changeSkinCounter < looks.size()) {
        // The counter moves on even if the press fails, so one look that can't be pressed doesn't
        // hold up the rest. With three looks, the first three turns try looks 0, 1 and 2, and the
        // fourth chooses one at random and confirms with ButtonV.
        const SceneObject& look = looks[m_changeSkinCounter++]->object();
        if (m_finger->press(&look)) printLog("Changed " + look.name());
        return true;
    }
    m_changeSkinCounter = 0;
    // Without looks there is nothing to draw from, and only the button is pressed.
    if (!looks.empty())
        m_finger->press(
            &looks[static_cast<std::size_t>(m_finger->random.range(0, static_cast<int>(looks.size())))]
                 ->object());
    m_finger->clickButton("ButtonV");
    return true;
}

bool QAQuestAutoTesting::writeName() {
    const SceneObject* popup = shown("CanvasInsertName");
    if (!popup) return false;
    if (auto* field = popup->getBelow<KeyBoardPluginComponent>()) field->setText("Automatic QA");
    return m_finger->clickButton("ButtonOK");
}

// ---- Reports ------------------------------------------------------------------------------------

Path QAQuestAutoTesting::stepsFile() const { return m_game->engine.writable / "reproductionSteps.data"; }

void QAQuestAutoTesting::printLog(const std::string& text) const {
    logInfo("{}", text);
    // The file is opened for this one line and closed again at the end of the statement, so
    // `watchQuest` finds all lines when it reads the file. Appending keeps the earlier lines.
    std::ofstream(stepsFile(), std::ios::app) << text << '\n';
}

void QAQuestAutoTesting::StartQuest(int id, int step) {
    m_activeQuestID = id;
    m_activeQuestStep = step;
    // The start of a step counts as news, so each step gets the full FailTime.
    m_lastNews = scene().clock().game();
}

// Joins the visible texts of all open dialogs. The result is empty if none is open, and
// `answerScreen` uses that to tell whether a dialog is talking.
std::string QAQuestAutoTesting::wordsOfDialogs() const {
    std::string words;
    for (const std::string_view dialog : dialogs)
        if (const SceneObject* open = shown(dialog))
            for (const Text* text : open->getAllBelow<Text>(SceneObject::Which::activeOnly))
                words += text->text();
    return words;
}

void QAQuestAutoTesting::watchQuest(Heart& game) {
    const Seconds now = scene().clock().game();
    // Time in a level never counts as hanging, and neither does a dialog whose words change. If
    // the last change is noticed at second 350 and the words then stay the same outside a level,
    // the report is due from second 470 on.
    if (std::string words = wordsOfDialogs(); game.Mode() == GameMode::Core || words != m_words) {
        m_words = std::move(words);
        m_lastNews = now;
    }
    if (m_activeQuestID == -1 || now - m_lastNews < FailTime) return;
    m_lastNews = now;  // if the mail can't be sent, it is tried again after the same time
    const std::string report =
        fmt::format("Failed Test!\n Last Quest {} at Step: {}\nDevice name\\model {}\n Client ver {} \n "
                    "InstalID {}\n\n{}",
            m_activeQuestID, m_activeQuestStep, game.engine.device.model(), game.engine.device.appVersion(),
            game.installation.InstallId(), readTextFile(stepsFile()).value_or(""));
    OnStandsStill(report);
    sendMail(mail, "Device is not making any progress", report);
    // The same step isn't reported twice. The watch begins again with the next StartQuest.
    m_activeQuestID = -1;
}

void QAQuestAutoTesting::checkEnd(Heart& game) {
    const auto* arena = game.feature<LegendaryArenaController>();
    // The arena may already be open when the robot starts on a finished game. At least one quest
    // and one chapter must have been counted since the start, or there is nothing to report.
    if (m_emailSent || !arena || !arena->IsActive() || m_quests < 1 || m_chapters < 1) return;
    // This is set before the mail is sent, so the report goes out at most once, even if sending
    // fails.
    m_emailSent = true;
    const int level = game.whiteboard.valueOf(CURRENT_LEVEL);
    printLog(fmt::format("Levels Played : {}", level));
    printLog(fmt::format("Last Quest : {}", game.whiteboard.valueOf(LAST_COMPLETED_QUEST_ID)));
    const std::string report =
        fmt::format("Test completed!\n\nClient ver {}\nDevice name\\model {}\n InstalID {}\n"
                    "Test Summary:\nLevels completed - {}\nAreas played - {}\n"
                    "Chapters played - {}\nQuests completed - {}",
            game.engine.device.appVersion(), game.engine.device.model(), game.installation.InstallId(), level,
            game.whiteboard.valueOf(QUEST_AREA), m_chapters, m_quests);
    // Listeners get the report before the mail is tried, so they don't depend on its success.
    OnEnd(report);
    sendMail(mail, fmt::format("Quests tests - {}", game.engine.device.model()), report);
}
