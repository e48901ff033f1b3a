#include "popups/SaveProgressPopup.h"

#include "content/CanvasSetup.h"
#include "platform/DeviceServices.h"
#include "popups/LoginOptionsPopup.h"
#include "scene/Scene.h"
#include "ui/Text.h"
#include "widgets/LocalizationManager.h"
#include "widgets/SmallComponents.h"

namespace {

constexpr std::uint32_t m_facebookButtonTextCounterUID = 3721639088;
constexpr std::uint32_t m_googleTextUID = 4162299712;
constexpr std::string_view FACEBOOK_CONNECT = "Sign in with Facebook";
constexpr std::string_view FACEBOOK_CONNECTED = "Log Out";

DeviceServices& servicesOf(const SceneObject& object) { return object.scene()->shared<DeviceServices>(); }

}  // namespace

void SaveProgressPopup::Show() {
    SceneObject* shown = open(LOGIN_OPTIONS_POPUP,
        {{"ButtonClose", [this] { OnClose(); }}, {"FacbookBtn", [this] { pressFacebook(); }},
            {"GoogleBtn", [this] { pressGoogle(); }}});
    if (!shown) return;
    SetCanvasRenderCamera(*shown);
    const DeviceServices& services = servicesOf(*shown);
    if (SceneObject* button = shown->findBelow("FacbookBtn"))
        button->setActive(services.facebookManager->available());
    if (SceneObject* button = shown->findBelow("GoogleBtn"))
        button->setActive(services.googleManager->available());
    services.facebookManager->OnLogin.connect(*this, [this](const std::string&) { showCaptions(); });
    services.googleManager->OnConnectionChange.connect(this, &SaveProgressPopup::showCaptions);
    showCaptions();
}

void SaveProgressPopup::pressFacebook() {
    FacebookManager& facebook = *servicesOf(*m_ui).facebookManager;
    if (!facebook.IsLoggedIn()) return facebook.Login();
    facebook.Logout();
    showCaptions();
}

void SaveProgressPopup::pressGoogle() {
    GoogleManager& google = *servicesOf(*m_ui).googleManager;
    if (google.IsLoggedIn())
        google.SignOut();
    else
        google.SignIn();
}

void SaveProgressPopup::showCaptions() {
    if (!m_ui) return;  // the popup has been closed meanwhile
    const DeviceServices& services = servicesOf(*m_ui);
    setCaption(m_facebookButtonTextCounterUID,
        services.facebookManager->IsLoggedIn() ? FACEBOOK_CONNECTED : FACEBOOK_CONNECT);
    setCaption(m_googleTextUID, services.googleManager->IsLoggedIn() ? "Sign out" : "Sign in with Google");
}

void SaveProgressPopup::setCaption(std::uint32_t id, std::string_view text) const {
    const auto* captions = m_ui->get<DynamicUniqueElementGroupHolder>();
    const DynamicUniqueElement* caption =
        captions ? captions->FindDynamicUniqueElementByUniqueID(id) : nullptr;
    if (Text* shown = caption ? caption->object().get<Text>() : nullptr) shown->setText(L::t(text));
}
