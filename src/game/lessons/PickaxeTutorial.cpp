#include "lessons/PickaxeTutorial.h"

#include "popups/ButtonForwarder.h"

namespace {
constexpr Vec2 target{6, 5};
}  // namespace

void PickaxeTutorial::Start() {
    later(0, [this] { startStep1(); });
}

void PickaxeTutorial::startStep1() {
    const Slot* slot = board().grid().at(target);
    auto* buttons = m_level.levelUI()->get<ButtonForwarder>();
    const bool hasOne = m_level.game().whiteboard.valueOf(WhiteboardPredefinedId::PICKAXE_COUNT) > 0;
    overlay().ShowDarkScreenExcludeSlots({});
    SceneObject* pickaxe = overlay().HighlightPickax();
    if (!slot || !slot->m_filledWith || !buttons || !hasOne || !pickaxe) return end();
    overlay().CreateHandOn(*pickaxe);
    speak(0);
    m_waitsFor = WaitsFor::pickaxe;
    m_level.tools().nextIsFree = true;  // costs no pickaxe, since the lesson comes again at each try
    buttons->OnButtonClicked.connect(this, &PickaxeTutorial::handleBoosterButtonClick);
}

// The level has already handled the same press: the pickaxe is now armed, or put away.
void PickaxeTutorial::handleBoosterButtonClick(const std::string& button) {
    if (button != "BoosterHolder04" || m_waitsFor == WaitsFor::nothing) return;
    const bool armed = board().boosters().active() != nullptr;
    if (m_waitsFor == WaitsFor::pickaxe && armed) startStep2();
    if (m_waitsFor == WaitsFor::strike && !armed) tutorialCompleted();  // the pickaxe was put away
}

void PickaxeTutorial::startStep2() {
    m_waitsFor = WaitsFor::strike;
    hush();
    overlay().RestoreScreenColor();
    overlay().ShowDarkScreenExcludeSlots(std::array{target});
    overlay().HighlightPickax();
    board().lockClickOutsideBoardArea(true);  // a press beside the board would put it away
    askForTap({target}, 1, [this] {
        m_waitsFor = WaitsFor::nothing;  // the pickaxe comes down: another press doesn't put it away
        later(1, [this] { tutorialCompleted(); });
    });
}

void PickaxeTutorial::tutorialCompleted() {
    m_waitsFor = WaitsFor::nothing;
    m_level.tools().nextIsFree = false;
    end();
    achieved("PickaxeTutorialCompleted");
}
