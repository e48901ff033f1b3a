#pragma once

#include "scene/ComponentType.h"

class PopupCloseCtrl;

// Which button was clicked.
struct ButtonEventHandler {
    std::string m_arg;
};

// Tells the owner of a popup that one of its buttons was clicked, or closes the popup at any click. For some
// seconds it can ignore clicks, so that nobody clicks away what he hasn't seen.
class PopupCloseCtrl : public Component {
public:
    using Handler = std::function<void(PopupCloseCtrl& sender, const ButtonEventHandler& args)>;

    float TimeToDestorySec = 0;
    bool ClosePopupOnAnyBtnClick = false;

    void SetCloseHandle(Handler handleOnClick);

    RECORD(PopupCloseCtrl, TimeToDestorySec, ClosePopupOnAnyBtnClick)

protected:
    void start() override;
    void frame() override;

private:
    class ButtonForwarder& forwarder();
    void handleButtonClicked(const std::string& name);
    void closePopup();

    Handler m_handleOnClick;
};
