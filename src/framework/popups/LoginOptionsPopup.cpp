#include "popups/LoginOptionsPopup.h"

#include "content/CanvasSetup.h"
#include "platform/DeviceServices.h"
#include "platform/LoginAvailability.h"
#include "scene/Scene.h"

void LoginOptionsPopup::Show() {
    SceneObject* shown = open(LOGIN_OPTIONS_POPUP,
        {{"ButtonClose", [this] { OnClose(); }},
            {"FacbookBtn", [this] { m_ui->scene()->shared<DeviceServices>().facebookManager->Login(); }},
            {"GoogleBtn", [this] { m_ui->scene()->shared<DeviceServices>().googleManager->Login(); }}});
    if (!shown) return;
    SetCanvasRenderCamera(*shown);
    shown->add<LoginAvailability>().OnClose.connect(*this, [this] { OnClose(); });
    if (SceneObject* button = shown->findBelow("FacbookBtn")) button->add<FacebookLoginButtonAvailability>();
    if (SceneObject* button = shown->findBelow("GoogleBtn")) button->add<GoogleLoginButtonAvailability>();
}
