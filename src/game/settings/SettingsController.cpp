#include "settings/SettingsController.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "platform/DeviceServices.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/ShopIds.h"
#include "popups/ButtonForwarder.h"
#include "settings/Mail.h"
#include "settings/SettingsMenu.h"
#include "widgets/LocalizationManager.h"
#include "widgets/LocalizationTextComponent.h"
#include "widgets/Parts.h"
#include "widgets/SmallComponents.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr std::uint32_t m_notificationButtonUID = 2169401251;
constexpr std::uint32_t m_notificationButtonTextCounterUID = 2947582460;
constexpr std::uint32_t m_notificationGreyedOutButtonUID = 740736363;

}  // namespace

Heart& SettingsController::game() const { return *Heart::of(scene()); }

void SettingsController::start() {
    if (!Heart::of(scene())) return;  // there is no game when only the template is shown
    serveButtons();
    showAppleButton(true);
    const DeviceServices& services = scene().shared<DeviceServices>();
    const bool notifies = services.notifications->available() && game().whiteboard.valueOf(CURRENT_LEVEL) > 0;
    if (SceneObject* button = element(m_notificationButtonUID)) button->setActive(notifies);
    if (SceneObject* button = element(m_notificationGreyedOutButtonUID)) button->setActive(!notifies);
    showNotifications();
    showName();
    Text* version = LevelBundleVersion ? LevelBundleVersion->get<Text>() : nullptr;
    if (version) version->setText(versionLine());

    // Buttons that would lead nowhere aren't offered.
    const Settings& settings = game().engine.settings;
    const bool signsIn = services.facebookManager->available() || services.googleManager->available();
    showPart(object(), "SaveProgress", signsIn);
    showPart(object(), "NoSignIn", !signsIn);
    showPart(object(), "ButtonRateUs", !settings.storeId.empty());
    showPart(object(), "ButtonHelp", Mail::canWrite(game()));
    showPart(object(), "ButtonKnowlegeBase", !settings.server("help").empty());
}

SceneObject* SettingsController::element(std::uint32_t id) const {
    const auto* elements = object().get<DynamicUniqueElementGroupHolder>();
    const DynamicUniqueElement* found = elements ? elements->FindDynamicUniqueElementByUniqueID(id) : nullptr;
    return found ? &found->object() : nullptr;
}

void SettingsController::showNotifications() const {
    const SceneObject* button = element(m_notificationButtonUID);
    if (!button || !button->activeSelf()) return;
    const bool on = game().whiteboard.valueOf(NOTIFICATION_PERMISSION) > 0;
    showPart(*button, "Heard", on);
    SceneObject* text = element(m_notificationButtonTextCounterUID);
    if (Text* shown = text ? text->get<Text>() : nullptr)
        shown->setText(L::t(on ? "NOTIFICATIONS ON" : "NOTIFICATIONS OFF"));
}

std::string SettingsController::versionLine() const {
    const AssetManager& assets = game().assetManager;
    const int group = game().whiteboard.valueOf(ABC_GROUP), previous = assets.specialOffers.PrevVersion();
    const std::int64_t id = game().installation.ShortUserID();
    return fmt::format("V{}{} {}{} {}", assets.levels.ReadVersionInWritableDirectory(),
        group >= 0 && group < 3 ? "ABC"[group] : ' ', assets.specialOffers.ReadVersionInWritableDirectory(),
        previous < 1 ? "" : fmt::format("({})", previous),
        id < 1 ? "" : Installation::ConvertNumberToAlphaNumeric(id));
}

void SettingsController::serveButtons() {
    auto* buttons = object().get<ButtonForwarder>();
    if (!buttons) return;
    const Settings& settings = game().engine.settings;
    const auto changeNotifications = [this] {
        game().ChangeNotificationPermittion();
        showNotifications();
        tell("Notification");
    };
    buttons->answer(*this,
        {{"SaveProgress", [this] { saveProgress(); }}, {"ButtonLanguages", [this] { chooseLanguage(); }},
            {"ButtonChangeName", [this] { changeName(); }},
            {"ButtonRateUs",
                [this, &settings] {
                    m_page.open(object(), settings.server("store") + settings.storeId);
                    tell("Rate us");
                }},
            {"BTNterms",
                [this, &settings] {
                    m_page.open(object(), settings.server("terms"), "Assets/Bundles/bootstrap/Terms");
                    tell("Terms of use");
                }},
            {"BTNprivacy",
                [this, &settings] {
                    m_page.open(object(), settings.server("privacy"), "Assets/Bundles/bootstrap/Privacy");
                    tell("Privacy and Cookie policy");
                }},
            {"ButtonKnowlegeBase",
                [this, &settings] {
                    m_page.open(object(), settings.server("help"));
                    if (auto* menu = game().feature<SettingsMenu>()) menu->OnHelpCentre();
                }},
            {"ButtonNotification", changeNotifications}});
}

void SettingsController::tell(std::string_view what) const { game().settingsUsed(what); }

void SettingsController::saveProgress() {
    if (m_saveProgressPopup) return;
    m_saveProgressPopup = std::make_unique<SaveProgressPopup>(game().assetManager);
    m_saveProgressPopup->OnClose.connect(*this, [this] { m_saveProgressPopup.reset(); });
    m_saveProgressPopup->Show();
}

void SettingsController::showAppleButton(bool shown) const {
    const DeviceServices& services = scene().shared<DeviceServices>();
    if (services.appleSignInManager) services.appleSignInManager->SetShow(shown);
}

void SettingsController::chooseLanguage() {
    showAppleButton(false);
    m_languages = std::make_unique<LanguagesPopUp>(game().assetManager);
    m_languages->OnHide.connect(*this, [this] {
        tell("Languages");
        showNotifications();
        showName();
        showAppleButton(true);
    });
    m_languages->Show();
}

void SettingsController::changeName() {
    showAppleButton(false);
    m_names = std::make_unique<ChangeNamePopup>(game());
    m_names->OnHide.connect(
        *this, [this, before = game().whiteboard.PlayerName + "/" + game().whiteboard.SealName] {
            if (before != game().whiteboard.PlayerName + "/" + game().whiteboard.SealName)
                tell("Change name");
            showName();
            showAppleButton(true);
        });
    m_names->Show();
}

void SettingsController::showName() const {
    SceneObject* place = object().findBelow("Name");
    Text* shown = place ? place->get<Text>() : nullptr;
    if (!shown) return;
    const std::string& name = game().whiteboard.PlayerName;
    shown->setText(name.empty() ? L::t("Your name") : name);
    constexpr float most = 236;  // wider names shrink, so that the pencil behind them stays on the card
    place->setSize({std::min(shown->preferredWidth(), most), place->size().y});
}

void ShortUserIDController::start() {
    for (const auto& child : object().children()) child->setActive(false);
}

void ShortUserIDController::frame() {
    if (m_id > 0 || !ID || !Heart::of(scene())) return;
    m_id = Heart::of(scene())->installation.ShortUserID();
    if (m_id < 1) return;
    if (Text* shown = ID->get<Text>()) shown->setText(Installation::ConvertNumberToAlphaNumeric(m_id));
    for (const auto& child : object().children()) child->setActive(true);
}
