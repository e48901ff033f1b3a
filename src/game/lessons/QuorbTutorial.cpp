/*
 * Chains three steps: a tap on the group at (6, 5), a text with the goals highlighted, and one
 * with the score highlighted. The last two wait for a press, and the second press ends the lesson.
 */
#include "lessons/QuorbTutorial.h"

void QuorbTutorial::Start() {
    later(0, [this] { startStep1(); });
}

void QuorbTutorial::startStep1() {
    const std::vector<Vec2> pair = groupAt({6, 5});
    overlay().ShowDarkScreenExcludeSlots(pair);
    askForTap(pair, 0, [this] { later(1, [this] { startStep2(); }); });
}

void QuorbTutorial::startStep2() {
    overlay().ShowDarkScreenExcludeSlots({});
    overlay().HighlightGoals();
    tell(1, [this] { startStep3(); });
}

void QuorbTutorial::startStep3() {
    overlay().ShowDarkScreenExcludeSlots({});
    overlay().HighlightScore();
    tell(2, [this] {
        end();
        achieved("BallTutorialCompleted");
    });
}
