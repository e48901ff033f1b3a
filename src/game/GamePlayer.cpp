// Who plays, on what device and in which version; the first screens, and what the player agreed to.

#include "Engine.h"
#include "Game.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "data/Digest.h"
#include "data/Json.h"
#include "meta/MetaGame.h"
#include "platform/DeviceServices.h"
#include "start/QuitPopup.h"
#include "start/SplashPopup.h"
#include "text/Text.h"
#include "ui/ButtonForwarder.h"

#include <charconv>
#include <ctime>

using enum WhiteboardPredefinedId;

Path Game::file(std::string_view name) const { return engine.writable / name; }

// The id is made once and then read back from uid.txt, so it stays the same from one start to the
// next as long as that file exists.
std::string Game::GetOrCreateUniqueInstallId() const {
    if (const std::optional<std::string> known = readTextFile(file("uid.txt"))) return *known;
    const std::string fresh = Guid::random().text();
    replaceFile(file("uid.txt"), fresh);
    return fresh;
}

// Takes the id as text and stores it as a binary number. Text that isn't a number throws
// DataError, and an id that is already known isn't written again.
void Game::SaveShortUserID(const std::string& text) {
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The second check rejects trailing characters: "12a" parses as 12 but stops before the end of
    // the text.
    if (error != std::errc() || end != text.data() + text.size()) {
        const std::string message = fillText("ShortUserID {0} not valid {0}", text);
        engine.crashes.reportException(message);
        throw DataError(message);
    }
    if (number == m_shortUserId) return;
    m_shortUserId = number;
    ByteWriter out;
    out.i64(number);
    if (!replaceFile(file("reportid.data"), out.written()))
        engine.crashes.reportException("Unable to save or update reportid file");
}

// Writes the number in base 35, with A for 0 and no digit 0 in the alphabet. 35 gives remainder 0,
// then 1, and so "BA"; the loop runs at least once, so 0 gives "A".
std::string Game::ConvertNumberToAlphaNumeric(std::int64_t number) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZ123456789";
    std::string text;
    do text.insert(text.begin(), digits[static_cast<std::size_t>(number) % digits.size()]);
    while ((number /= static_cast<std::int64_t>(digits.size())) > 0);
    return text;
}

// A missing file means a first start, which doesn't count as an update.
bool Game::IsNewVersion() const {
    const std::optional<std::string> last = readTextFile(file("appversion"));
    return last && *last != engine.device.appVersion();
}

// The comparison has to come before the file is written. Once the new version is stored, further
// calls return false.
bool Game::CheckUpdateAplication() {
    const bool isNew = IsNewVersion();
    if (isNew || !std::filesystem::exists(file("appversion")))
        replaceFile(file("appversion"), engine.device.appVersion());
    return isNew;
}

// The file's existence is the actual mark, and the time in it is that of the first call, because
// later calls leave it alone.
void Game::writeMarker(std::string_view name) const {
    if (std::filesystem::exists(file(name))) return;
    // The clock has already shifted the time to local, so gmtime_r is used to split it;
    // localtime_r would apply the time zone a second time.
    const std::time_t local = engine.clock.localMilliseconds() / 1000;
    std::tm time{};
    gmtime_r(&local, &time);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &time);
    replaceFile(file(name), text);
}

// Does nothing while a splash popup exists. Its buttons appear at once if the "gdpr" marker is
// there, otherwise only after the agreement has been clicked.
void Game::createSplashPopup() {
    if (m_splashPopup) return;
    m_splashPopup = std::make_unique<SplashPopup>(assetManager);
    m_splashPopup->Show();
    m_splashPopup->OnClose.connect(*this, [this] {
        m_splashPopup->Hide();
        m_splashPopup.reset();
        enterIsland();
    });
    if (std::filesystem::exists(file("gdpr"))) return m_splashPopup->ShowButtons();
    m_gdrpAgreementPopup = assetManager.instantiate("Assets/Bundles/bootstrap/GDPR");
    ButtonForwarder* buttons = m_gdrpAgreementPopup ? m_gdrpAgreementPopup->get<ButtonForwarder>() : nullptr;
    // If the agreement can't be built or has no buttons, the player could never accept it, so the
    // splash buttons are shown right away.
    if (!buttons) return m_splashPopup->ShowButtons();
    buttons->OnButtonClicked.connect(*this, [this](const std::string& name) {
        if (name == "UpdateButton") onGDPRClick();
    });
}

// The marker is what makes the next start skip the agreement.
void Game::onGDPRClick() {
    writeMarker("gdpr");
    assetManager.DestroyAsset(m_gdrpAgreementPopup.get());
    m_splashPopup->ShowButtons();
}

void Game::askToQuit() {
    using enum QuitPopupResultEventArg::Action;
    const auto close = [this] { metaGameManager->ForceShowMetaUI(); };
    auto* popup = m_quitPopup.make<QuitPopup>({{Yes, [this] { engine.close(); }}, {No, close}}, assetManager);
    // The island's UI is hidden only once the popup exists. Otherwise nothing would be left on the
    // screen to bring the UI back, which is the job of the No button.
    if (!popup) return;
    metaGameManager->ForceHideMetaUI();
    popup->Show();
}

// At each return to the island: the player may have got far enough meanwhile, or have changed his mind.
void Game::checkNotifications() {
    DeviceNotifications& notifications = *engine.scene.shared<DeviceServices>().notifications;
    if (whiteboard.valueOf(CURRENT_LEVEL) > 0) notifications.RegisterRemoteNotificationService();
    if (whiteboard.valueOf(NOTIFICATION_PERMISSION) > 0) notifications.RegisterPushData(m_installId);
}

void Game::ChangeNotificationPermittion() {
    DeviceNotifications& notifications = *engine.scene.shared<DeviceServices>().notifications;
    // Zero and negative values both count as off: 0 becomes 1, and 1 becomes 0. The new value must
    // be set before checkNotifications, which reads it to decide whether to register.
    const bool wanted = whiteboard.valueOf(NOTIFICATION_PERMISSION) <= 0;
    whiteboard.GetData(NOTIFICATION_PERMISSION)->SetValue(wanted ? 1 : 0);
    if (wanted) {
        checkNotifications();
    } else {
        notifications.CancelAllLocalNotifications();
        notifications.Unregister(m_installId);
    }
    SaveWhiteboardData();
}

void Game::checkLaunchFromLocalNotification() const {
    if (const std::optional<int> id = engine.scene.shared<DeviceServices>().notifications->launchedBy())
        logInfo("Game before : Launch from local notification :{}", *id);
}
