#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"

class ClickButton;

// Tells the name of each button that is clicked on its object or below it. It connects them when it
// starts, so that whoever instantiates a popup can subscribe before any click comes.
class ButtonForwarder : public Component {
public:
    Event<const std::string&> OnButtonClicked;

    // What each button does. A button that the object lacks is logged at once.
    struct Answer {
        std::string button;
        std::function<void()> press;
    };
    void answer(const Tracked& owner, std::vector<Answer> answers);

    void addButtons(SceneObject& tr);  // connects buttons that were added after its start
    void ClickButton(const class ClickButton& button);
    void Deactivate() { Deactivated = true; }
    void Activate() { Deactivated = false; }

    bool Deactivated = false;

protected:
    void start() override;

private:
    bool m_listens = false;
};
