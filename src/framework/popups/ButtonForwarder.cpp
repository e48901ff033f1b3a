#include "popups/ButtonForwarder.h"

#include "base/Log.h"
#include "popups/OpenQuestion.h"
#include "scene/SceneObject.h"
#include "widgets/ClickButton.h"

void ButtonForwarder::start() {
    m_listens = true;
    addButtons(object());
}

void ButtonForwarder::answer(const Tracked& owner, std::vector<Answer> answers) {
    for (const Answer& each : answers)
        if (!object().findBelow(each.button)) logError("{} has no button '{}'", object().name(), each.button);
    OnButtonClicked.connect(owner, [answers = std::move(answers)](const std::string& name) {
        const auto pressed = std::ranges::find(answers, name, &Answer::button);
        if (pressed != answers.end()) pressed->press();
    });
}

void ButtonForwarder::addButtons(SceneObject& tr) {
    if (!m_listens) return;  // start() connects all buttons
    for (class ClickButton* button : tr.getAllBelow<class ClickButton>())
        button->OnClick.connect(*this, [this, button = Ref<class ClickButton>(button)] {
            if (button) ClickButton(*button);
        });
}

void ButtonForwarder::ClickButton(const class ClickButton& button) {
    const auto* const question = object().get<OpenQuestion>();
    if (!Deactivated && !(question && question->isStale())) OnButtonClicked(button.object().name());
}
