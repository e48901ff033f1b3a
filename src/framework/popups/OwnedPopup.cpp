#include "popups/OwnedPopup.h"

#include "popups/ButtonForwarder.h"
#include "scene/Scene.h"

namespace {

class Question : public IPopup {
public:
    using IPopup::IPopup;
    using IPopup::open;
};

}  // namespace

SceneObject* OwnedPopup::ask(AssetManager& assets, std::string_view key, std::vector<ButtonAnswer> answers) {
    if (m_popup) return nullptr;
    auto question = std::make_unique<Question>(assets);
    std::vector<IPopup::PopupButton> buttons;
    for (ButtonAnswer& each : answers) {
        const std::string name = each.button;
        buttons.push_back({name, [this, given = std::move(each)] { answer(given); }});
    }
    SceneObject* const shown = question->open(key, std::move(buttons));
    if (shown) m_popup = std::move(question);
    return shown;
}

void OwnedPopup::answer(const ButtonAnswer& answer) {
    const auto end = [this, then = answer.then] {
        const std::function<void()> next = then;  // closing the popup destroys the original
        close();
        if (next) next();
    };
    if (!answer.first) return end();
    SceneObject& popup = *root();
    popup.need<ButtonForwarder>().Deactivate();
    popup.scene()->tweens().call(answer.first(), end, &popup);
}
