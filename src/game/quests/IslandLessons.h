#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"

#include <memory>
#include <string>

class AssetManager;
class ClickButton;
class Heart;
class Toggle;

// The hand on a control of the island's display or of a popup, and a moment later, when all has come to rest, Pip says what for.
// On a screen that is named all else is dark meanwhile, and can't be pressed.
class PointedOut : public Tracked {
public:
    PointedOut(AssetManager& assets, SceneObject* screen, SceneObject& control);
    ~PointedOut() override;
    void say(std::string text, SceneObject& beside);

private:
    AssetManager& m_assets;
    Ref<SceneObject> m_control, m_dark, m_hand, m_bubble;
};

// The first lessons on the island follow one another: the quest button, a quest's own, a choice of looks.
namespace QuestLessons {
enum Step { CLICK_QUEST_BTN_STEP_ID, CLICK_DO_IT_BTN_STEP_ID, CHANGED_SKIN_STEP_ID };
bool isDue(const Heart& game, Step step);
void learnt(const Heart& game, Step step);
std::string textOf(const Heart& game, Step step);
}  // namespace QuestLessons

// On the quest button, until it is pressed or hidden.
class ClickOnQuestBtnTutorial : public Component {
public:
    std::string text;

protected:
    void frame() override;
    void disable() override;

private:
    std::unique_ptr<PointedOut> m_pointer;
};

// On the choice of looks: the first one is made with the hand's help.
class QuestChangeSkinTutorial : public Component {
protected:
    void start() override;

private:
    void OnButtonClick();
    std::unique_ptr<PointedOut> m_pointer;
    Ref<ClickButton> m_btnV;
};

// The way over the map to the second island: the map's button, then the first area there. Whoever closes the map is shown the
// button again.
class AreasMapTutorial : public Component {
public:
    Event<> OnComplete;

protected:
    void frame() override;
    void destroy() override { m_pointer.reset(); }

private:
    void pointAt(SceneObject* screen, SceneObject* control);
    std::unique_ptr<PointedOut> m_pointer;
    Ref<SceneObject> m_control;
};
