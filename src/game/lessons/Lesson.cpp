/*
 * Carries out the steps that the concrete lessons chain together. `later` waits for a fit moment,
 * takes the lead by creating the overlay and the tap gate, and calls the step. The step then uses
 * `askForTap` or `tell`, whose callback schedules the next step or calls `end`. So `overlay()` may
 * be used only inside a step, once `lead` has run. `end` gives up both objects, and with them the
 * lead that other lessons wait for.
 */
#include "lessons/Lesson.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "lessons/LevelTutorials.h"
#include "lessons/TutorialBubble.h"

Lesson::Lesson(LevelTutorials& lessons, LevelManager& level, const PieceTutorialData& entry)
    : m_lessons(lessons), m_level(level), m_entry(entry) {}

void Lesson::endWhithWon() { m_lessons.TutorialComplete(m_entry.InGameName); }

// Needs a board, since the pointer isn't checked here: `later` and `end` test `m_level.board()`
// first.
Quorb::Board& Lesson::board() const { return *m_level.board(); }

bool Lesson::isGameFinish() const { return board().taps() == Quorb::Taps::over; }

std::vector<Vec2> Lesson::groupAt(Vec2 cell) const {
    Slot* slot = board().grid().at(cell);
    std::vector<Vec2> cells;
    if (!slot || slot->isCovered() || slot->isBlockingClick() || !slot->m_filledWith ||
        !slot->m_filledWith->isBall())
        return cells;
    for (const Slot* each : slot->checkAndQuorb1()) cells.push_back(each->m_coord);
    return cells;
}

// ---- Steps --------------------------------------------------------------------------------------

void Lesson::later(Seconds after, Step step) {
    constexpr Seconds untilAskedAgain = 0.1;
    if (leads()) {
        m_overlay->RestoreScreenColor();
        m_gate->IgnoreGameClick();
    }
    m_level.game().engine.tweens.call(
        after,
        [this, step = std::move(step)]() mutable {
            if (!m_level.board() || isGameFinish()) return end();
            // A tool would take the tap that the lesson asks for, also one that is only armed in this frame.
            const LevelTools& tools = m_level.tools();
            // A lesson that leads already isn't held up by a tool, since it may have had one armed
            // itself, as the pickaxe lesson does.
            const bool toolInHand = !leads() && (tools.holdsOne() || tools.awaitsTool());
            if (!m_level.boardRests() || m_lessons.anyLeads(this) || toolInHand)
                return later(untilAskedAgain, std::move(step));
            lead();
            step();
        },
        this);
}

void Lesson::lead() {
    if (!m_overlay) m_overlay.emplace(m_level);
    if (!m_gate) m_gate.emplace(m_level);
    m_gate->IgnoreGameClick();
}

void Lesson::askForTap(const std::vector<Vec2>& cells, int text, Step then, const std::vector<Vec2>& best) {
    if (cells.empty()) return end();
    m_overlay->CreateHandOnTopSlot(best.empty() ? cells : best);
    speak(text);
    // The gate closes before `then` runs, so a second tap can't call it again. That replaces the
    // very handler that is running, which works because `InputCtrl::GameClick` calls a copy.
    m_gate->SetActiveSlots(cells, [this, then = std::move(then)] {
        hush();
        m_overlay->DestroyHand();
        m_gate->IgnoreGameClick();
        then();
    });
}

// If the bubble can't be opened, the lesson goes on at once: there is nothing to press away.
void Lesson::tell(int text, Step then) {
    speak(text);
    if (!m_bubble) return then();
    m_bubble->need<TutorialBubble>().onPress([this, then = std::move(then)] {
        hush();
        then();
    });
}

void Lesson::speak(int text) {
    // As an unsigned number -1 becomes huge, so one comparison refuses places below zero and
    // beyond the list.
    const auto place = static_cast<std::size_t>(text);
    if (place >= m_entry.Texts.size()) return;
    SceneObject* popup = m_level.openPopup(TutorialBubble::key);
    if (!popup) return;
    m_bubble = *popup;
    auto& bubble = popup->need<TutorialBubble>();
    bubble.say(m_entry.Texts[place], m_overlay->whatIsShown());
    if (place < m_entry.Images.size() && !m_entry.Images[place].empty())
        bubble.showPicture(m_entry.Images[place]);
}

void Lesson::hush() {
    if (m_bubble) m_level.game().assetManager.ClosePopup(m_bubble->name(), *m_bubble);
    m_bubble = nullptr;
}

void Lesson::end() {
    // May run again from `onDestroy` and the destructor, and then finds nothing left to undo. When
    // the level is gone, `m_level` mustn't be touched.
    if (!m_running) return;
    hush();
    if (leads() && m_level.board()) board().lockClickOutsideBoardArea(false);
    m_overlay.reset();
    m_gate.reset();
}

void Lesson::achieved(std::string_view what) { m_level.game().progressMade(what, ""); }
