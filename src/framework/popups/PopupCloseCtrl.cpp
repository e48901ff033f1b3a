#include "popups/PopupCloseCtrl.h"

#include "content/OpenPopups.h"
#include "popups/ButtonForwarder.h"
#include "scene/Scene.h"

ButtonForwarder& PopupCloseCtrl::forwarder() {
    auto* found = object().get<ButtonForwarder>();
    return found ? *found : object().add<ButtonForwarder>();
}

void PopupCloseCtrl::SetCloseHandle(Handler handleOnClick) {
    forwarder().OnButtonClicked.connect(this, &PopupCloseCtrl::handleButtonClicked);
    m_handleOnClick = std::move(handleOnClick);
}

void PopupCloseCtrl::start() {
    if (ClosePopupOnAnyBtnClick) forwarder().OnButtonClicked.connect(this, &PopupCloseCtrl::closePopup);
}

void PopupCloseCtrl::frame() {
    TimeToDestorySec = std::max(0.f, TimeToDestorySec - static_cast<float>(scene().clock().frame()));
}

void PopupCloseCtrl::handleButtonClicked(const std::string& name) {
    const Handler handler = m_handleOnClick;  // a copy: the handler may set another one
    if (TimeToDestorySec == 0 && handler) handler(*this, {name});
}

void PopupCloseCtrl::closePopup() {
    if (TimeToDestorySec == 0) scene().shared<OpenPopups>().ClosePopup(object().name(), object());
}
