/*
 * Asks one question at a time in a popup that this object owns, and closes it before the chosen
 * answer runs.
 */
#include "ui/OwnedPopup.h"

namespace {

// Makes open callable from outside, so that a question needs no popup class of its own.
class Question : public IPopup {
public:
    using IPopup::IPopup;
    using IPopup::open;
};

}  // namespace

SceneObject* OwnedPopup::ask(AssetManager& assets, std::string_view key, std::vector<ButtonAnswer> answers) {
    // A second question is refused while one is held; the caller gets null, as when the template
    // fails to open.
    if (m_popup) return nullptr;
    auto question = std::make_unique<Question>(assets);
    std::vector<IPopup::PopupButton> buttons;
    for (ButtonAnswer& answer : answers)
        buttons.push_back({std::move(answer.button), [this, then = std::move(answer.then)] {
                               // Copied to the stack because close() may destroy this very lambda
                               // along with its captures.
                               const std::function<void()> next = then;  // goes with the popup
                               close();
                               if (next) next();
                           }});
    SceneObject* const shown = question->open(key, std::move(buttons));
    // Kept only when it opened; otherwise m_popup stays empty and the next ask can try again.
    if (shown) m_popup = std::move(question);
    return shown;
}
