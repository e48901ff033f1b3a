#pragma once

#include "popups/PopupController.h"
#include "scene/SceneObject.h"

class Whiteboard;

// The popup at the end of a won level. Its button sends coins and stars on their way, and then leads back to
// the island.
class WinPopupController : public PopupController {
public:
    float DelayedTime = 3;                  // from the press until the island
    std::vector<Ref<SceneObject>> objects;  // the coins and stars that fly after the press

    void OnButtonContinueClick();

    static constexpr auto record() {
        using W = WinPopupController;
        return fields(fieldsOf<PopupController>(), field(&W::DelayedTime, "DelayedTime"),
            field(&W::objects, "objects"));
    }
    static constexpr auto methods() {
        return std::tuple{method("OnButtonContinueClick", &WinPopupController::OnButtonContinueClick)};
    }

protected:
    void wake() override;
    [[nodiscard]] bool answer() { return !std::exchange(m_started, true); }  // true only for the first call
    void leaveAfter(float seconds);                                          // leads back to the island

private:
    void inviteFriend(const Whiteboard& player) const;

    bool m_started = false;
};

// The popup at the end of a won level of the Legendary Arena, which pays in gold cups.
class WinPopupControllerLegendary : public WinPopupController {
public:
    void OnButtonContinueClick();

    static constexpr auto methods() {
        return std::tuple{
            method("OnButtonContinueClick", &WinPopupControllerLegendary::OnButtonContinueClick)};
    }

protected:
    void wake() override;
};
