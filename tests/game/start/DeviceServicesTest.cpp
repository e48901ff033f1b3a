#include "GameStage.h"
#include "game/friends/ScriptedNetwork.h"
#include "player/ids/DeviceIds.h"

#include "platform/DeviceServices.h"
#include "popups/SaveProgressPopup.h"
#include "start/HostActivityEventListener.h"

#include <gmock/gmock.h>

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using enum WhiteboardPredefinedId;

constexpr std::string_view firstScreen = "CanvasSplashScreen(Clone)";

struct FakeGoogle : GoogleManager {
    std::vector<std::string> asked;
    [[nodiscard]] bool available() const override { return true; }
    std::string callHost(std::string_view function) override {
        asked.emplace_back(function);
        return {};
    }
};
struct FakeNotifications : NoNotifications {
    std::vector<std::string> calls;
    [[nodiscard]] bool available() const override { return true; }
    void RegisterRemoteNotificationService() override { calls.emplace_back("ask"); }
};

class DeviceServicesTest : public testing::Test, protected GameStage {
protected:
    template <class Fake, class Service>
    static Fake& replace(std::unique_ptr<Service>& service) {
        auto fake = std::make_unique<Fake>();
        Fake& known = *fake;
        service = std::move(fake);
        return known;
    }
    void beginAgain(std::string_view until) {
        game().ReloadGame();
        driver.wait(0.1);
        driver.waitFor(until, [&] { return shown(until); });
        driver.wait(0.1);
    }
    DeviceServices& services = engine.scene.shared<DeviceServices>();
    HostActivityEventListener& host = *driver.need("Loader").get<HostActivityEventListener>();
};

TEST_F(DeviceServicesTest, TheFirstScreenOffersToSignInWhileThereIsSomethingToSignInTo) {
    beginAgain(firstScreen);
    EXPECT_FALSE(shown("SaveProgress"));

    auto& facebook = ScriptedNetwork::on(services);
    replace<FakeGoogle>(services.googleManager);
    beginAgain(firstScreen);
    press("SaveProgress");
    press("GoogleBtn");
    EXPECT_TRUE(shown("GoogleBtn"));  // the network hasn't answered yet
    host.receive("GoogleConnectionSucc");
    driver.wait(0.1);
    EXPECT_FALSE(shown("GoogleBtn"));
    press("LoginOptions(Clone)/Panel/ButtonClose");
    EXPECT_FALSE(shown("LoginOptions(Clone)"));

    press("SaveProgress");
    press("FacbookBtn");
    facebook.answerLogin();
    driver.wait(0.1);
    EXPECT_FALSE(shown("LoginOptions(Clone)"));
    EXPECT_FALSE(shown("SaveProgress"));
    EXPECT_TRUE(shown(firstScreen));

    beginAgain("PanelUI");  // a player who is signed in everywhere goes straight to the island
    EXPECT_FALSE(shown(firstScreen));
}

TEST_F(DeviceServicesTest, TheSettingsSignInAndOut) {
    auto& facebook = ScriptedNetwork::on(services);
    auto& google = replace<FakeGoogle>(services.googleManager);
    SaveProgressPopup popup(game().assetManager);
    popup.OnClose.connect([&] { popup.Hide(); });
    popup.Show();
    driver.wait(0.5);

    press("FacbookBtn");
    press("FacbookBtn");
    EXPECT_EQ(facebook.logins, 2);
    EXPECT_EQ(textOf("FacbookBtn"), "Sign in with Facebook");
    facebook.answerLogin();
    EXPECT_EQ(textOf("FacbookBtn"), "Log Out");

    press("GoogleBtn");
    EXPECT_EQ(textOf("GoogleBtn"), "Sign in with Google");
    host.receive("GoogleConnectionSucc");
    EXPECT_EQ(textOf("GoogleBtn"), "Sign out");
    press("GoogleBtn");
    EXPECT_THAT(google.asked, ElementsAre("SignIn", "SignOut"));
    host.receive("GoogleDisconnect");
    EXPECT_EQ(textOf("GoogleBtn"), "Sign in with Google");

    press("FacbookBtn");
    EXPECT_FALSE(facebook.loggedIn);
    EXPECT_EQ(textOf("FacbookBtn"), "Sign in with Facebook");
    press("LoginOptions(Clone)/Panel/ButtonClose");
    EXPECT_FALSE(shown("LoginOptions(Clone)"));
    facebook.answerLogin();  // the answer comes after the popup was closed
}

TEST_F(DeviceServicesTest, TheFirstSignInIsPaidOnce) {
    constexpr std::string_view present = "Congratulations(Clone)";
    auto& facebook = ScriptedNetwork::on(services);
    replace<FakeGoogle>(services.googleManager).SetSignIn(true);  // so that there is no first screen
    const int coins = valueOf(COINS);
    services.facebookManager->Login();
    facebook.answerLogin();
    beginAgain(present);  // the game was killed before the player took the present
    press("Congratulations(Clone)/Panel/ButtonClose");
    EXPECT_EQ(valueOf(COINS), coins + 500);
    driver.waitFor("the coins to fly", [&] { return !shown(present); });

    services.facebookManager->Logout();
    services.facebookManager->Login();
    facebook.answerLogin();
    driver.wait(1);
    EXPECT_FALSE(shown(present));
}

TEST_F(DeviceServicesTest, WhoWantsNoNotificationsIsLeftInPeace) {
    auto& device = replace<FakeNotifications>(services.notifications);
    game().ChangeNotificationPermittion();
    EXPECT_EQ(valueOf(NOTIFICATION_PERMISSION), 0);
    EXPECT_THAT(device.calls, testing::IsEmpty());
    game().ChangeNotificationPermittion();
    EXPECT_EQ(valueOf(NOTIFICATION_PERMISSION), 1);
    EXPECT_THAT(device.calls, ElementsAre("ask"));
}

}  // namespace
