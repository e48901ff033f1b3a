#pragma once

#include "popups/IPopup.h"
#include "time/Clock.h"

#include <memory>
#include <vector>

// A place for one popup of its owner. A new popup opens only when the last one is gone, and the answers that
// the owner names close it. A popup that only asks is a template and its buttons:
//
//     m_quit.ask(assets, "Assets/Bundles/popup/Quit", {{"ButtonYes", [this] { leave(); }}, {"ButtonNo"}});
//
// A popup that does more is a class of its own, whose `OnResult` tells the answer:
//
//     if (auto* popup = m_shop.make<ShopPopup>({{Bought, [this] { thank(); }}, {Close}}, assets))
//         popup->Show();
class OwnedPopup : public Tracked {
    template <class Result>
    static Result resultOf(const Event<const Result&>&);

public:
    template <class Popup>
    struct Answer {
        using Result = decltype(resultOf(std::declval<Popup&>().OnResult));
        decltype(Result::action) action;
        std::function<void()> then = {};  // called when the popup is closed
        bool stays = false;               // this answer leaves the popup open
    };

    struct ButtonAnswer {
        std::string button;
        std::function<void()> then = {};  // called when the popup is closed
        // Called at the press, to show something before the popup closes. Returns how long that takes; the
        // popup takes no presses meanwhile.
        std::function<Seconds()> first = {};
    };
    // Opens a popup that only asks, and returns it. Returns null while the last popup is open.
    SceneObject* ask(AssetManager& assets, std::string_view key, std::vector<ButtonAnswer> answers);

    // Makes a popup, which the caller then shows. Returns null while the last one is open.
    template <class Popup, class... Given>
    Popup* make(std::vector<Answer<Popup>> answers, Given&&... given) {
        if (m_popup) return nullptr;
        auto made = std::make_unique<Popup>(std::forward<Given>(given)...);
        made->OnResult.connect(
            *this, [this, answers = std::move(answers)](const typename Answer<Popup>::Result& result) {
                for (const Answer<Popup>& answer : answers) {
                    if (answer.action != result.action) continue;
                    if (!answer.stays) close();
                    if (answer.then) answer.then();
                    return;
                }
            });
        Popup* const popup = made.get();
        m_popup = std::move(made);
        return popup;
    }
    void close() {
        if (const std::unique_ptr<IPopup> popup = std::move(m_popup)) popup->Hide();
    }
    [[nodiscard]] SceneObject* root() const { return m_popup ? m_popup->GetUI() : nullptr; }
    [[nodiscard]] bool isOpen() const { return m_popup != nullptr; }

private:
    void answer(const ButtonAnswer& answer);
    std::unique_ptr<IPopup> m_popup;
};
