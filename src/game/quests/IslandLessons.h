#pragma once

#include "base/Event.h"
#include "lessons/PointedOut.h"
#include "time/Clock.h"

#include <memory>
#include <string>

class ClickButton;
class Heart;
class MetagameItem;
class Toggle;

// The first lessons on the island. Each is due only when the one before it has been learnt.
namespace QuestLessons {
enum Step {
    CLICK_QUEST_BTN_STEP_ID,
    CLICK_DO_IT_BTN_STEP_ID,
    CHANGED_SKIN_STEP_ID,
    LONG_PRESS_STEP_ID,
    MAP_STEP_ID
};
bool isDue(const Heart& game, Step step);
void learnt(const Heart& game, Step step);
std::string textOf(const Heart& game, Step step);
}  // namespace QuestLessons

// Points at the quest button until that is pressed or hidden. The first time it says what the button is for,
// nothing else can be pressed, and it comes back with a button that was hidden by a question.
class ClickOnQuestBtnTutorial : public Component {
public:
    bool saysWhatFor = false;

protected:
    void start() override;
    void frame() override;
    void disable() override;

private:
    void point();

    std::unique_ptr<PointedOut> m_pointer;
};

// Shows a hand when the player chooses a look for the first time.
class QuestChangeSkinTutorial : public Component {
protected:
    void start() override;

private:
    void OnButtonClick();
    std::unique_ptr<PointedOut> m_pointer;
    Ref<ClickButton> m_btnV;
};

// Shows that a finger that stays on a thing for a moment can give it another look. The first time the hut is
// the example, as soon as the player knows his way around. Later on, a player with plenty of coins is shown
// what else he could change, once a week at most. The lesson waits until nothing else is on the screen, and
// gives up when the player does something else, or nothing.
class LongPressSkinSelectionTutorial : public Component {
public:
    [[nodiscard]] static bool isDue(const Heart& game);

protected:
    void frame() override;
    void disable() override;

private:
    enum class Phase { waits, looksThere, shows, chooses };
    void go(Phase next) {
        m_phase = next;
        m_time = 0;
    }
    [[nodiscard]] const MetagameItem* thing() const;
    [[nodiscard]] bool wentElsewhere() const;  // the player has pulled the island aside
    void show(const MetagameItem& item);
    void hide();
    void onTutorialStep(int step);

    Phase m_phase = Phase::waits;
    Seconds m_time = 0;  // since the phase began; in `waits`, since the last touch or popup
    Ref<const MetagameItem> m_thing;
    glm::vec3 m_seenFrom{0, 0, 0};  // where the camera was when the hand came
    Ref<SceneObject> m_hand, m_popup;
};

// Shows the way over the map to the second island: the map's button, then the first area there. When the
// player closes the map, it shows the button again.
class AreasMapTutorial : public Component {
public:
    Event<> OnComplete;

protected:
    void start() override;
    void frame() override;
    void destroy() override;

private:
    bool pointAt(SceneObject* screen, SceneObject* control);  // true if it didn't point at `control` before
    std::unique_ptr<PointedOut> m_pointer;
    Ref<SceneObject> m_control;
};
