#include "ui/ButtonForwarder.h"

#include "scene/SceneObject.h"
#include "ui/ClickButton.h"

void ButtonForwarder::start() { addButtons(object()); }

void ButtonForwarder::addButtons(SceneObject& tr) {
    for (class ClickButton* button : tr.getAllBelow<class ClickButton>())
        button->OnClick.connect(*this, [this, button = Ref<class ClickButton>(button)] {
            if (button) ClickButton(*button);
        });
}

void ButtonForwarder::ClickButton(const class ClickButton& button) {
    if (!Deactivated) OnButtonClicked(button.object().name());
}
