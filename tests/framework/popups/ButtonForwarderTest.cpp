/*
 * Plays clicks on a small popup and checks what its components report, in which order, and when
 * the popup closes. The fixture shows the popup, connects the forwarder's signal to `heard` and
 * runs one frame; each case then adds the components it needs, taps buttons and lets frames pass.
 * Click names, close handles and listener calls all end up in the same `heard`, so its order shows
 * who was told first.
 */
#include "popups/ButtonForwarder.h"
#include "content/OpenPopups.h"
#include "engine/ui/Screen.h"
#include "popups/PopupCloseCtrl.h"
#include "popups/PopupComponents.h"
#include "popups/PopupController.h"
#include "widgets/ClickButton.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

class ButtonForwarderTest : public testing::Test, protected Screen {
protected:
    // Declared before `popup`, whose initializer calls open() and connects a handler that writes
    // here.
    std::vector<std::string> heard;
    SceneObject& popup = open();

private:
    SceneObject& open() {
        addPopupComponents(types);
        // ButtonPlain has a Button instead of a ClickButton and must not be forwarded. ButtonNo
        // sits under an inactive parent while the first frame runs, and must be forwarded all the
        // same once it is shown.
        SceneObject& made = show(R"({"Canvas": {}, "ButtonForwarder": {}, "children": [
            {"name": "ButtonYes", "rect": {"at": [-300, 0]}, "scale": 2, "Image": {}, "ClickButton": {}},
            {"name": "ButtonPlain", "rect": {}, "Image": {}, "Button": {}},
            {"name": "Hidden", "active": false, "children": [
                {"name": "ButtonNo", "rect": {"at": [300, 0]}, "Image": {}, "ClickButton": {}}]}]})");
        made.get<ButtonForwarder>()->OnButtonClicked.connect(
            [this](const std::string& name) { heard.push_back(name); });
        frame();
        return made;
    }
};

TEST_F(ButtonForwarderTest, ForwardsTheNamesOfItsButtonsHiddenOnesToo) {
    popup.find("Hidden")->setActive(true);
    for (const char* name : {"ButtonYes", "ButtonPlain", "Hidden/ButtonNo"}) tap(*popup.find(name));
    EXPECT_THAT(heard, ElementsAre("ButtonYes", "ButtonNo"));
    auto& forwarder = *popup.get<ButtonForwarder>();
    forwarder.Deactivate();
    tap(*popup.find("ButtonYes"));
    forwarder.Activate();
    forwarder.addButtons(*popup.find("Hidden"));
    heard.clear();
    tap(*popup.find("Hidden/ButtonNo"));
    // One report comes from the connection that is in force again after Activate(), the other from
    // addButtons(), which doesn't skip buttons that are already known.
    EXPECT_THAT(heard, ElementsAre("ButtonNo", "ButtonNo"));  // the button is connected twice
}

TEST_F(ButtonForwarderTest, AButtonGivesWayAndComesBack) {
    SceneObject& yes = *popup.find("ButtonYes");
    std::string reported;
    scene.shared<PressedButtons>().OnPressed.connect([&](const std::string& path) { reported = path; });
    input.press(screenPlace(yes));
    frames(10);
    EXPECT_NEAR(yes.localScale().x, 1.9f, 1e-4f);
    input.release();
    frames(5);
    EXPECT_NEAR(yes.localScale().x, 2, 1e-4f);
    EXPECT_EQ(reported, "/Test(Clone)/ButtonYes");
    // Quick taps may start while the button is still on its way back. It must return to 2 and not
    // to some smaller scale caught in between, and the taps must share one LTAnimation instead of
    // piling them up.
    for (int i = 0; i < 5; ++i) tap(yes);
    frames(10);
    EXPECT_NEAR(yes.localScale().x, 2, 1e-4f);
    EXPECT_EQ(yes.getAllBelow<LTAnimation>().size(), 1u);
    yes.get<ClickButton>()->setInteractable(false);
    heard.clear();
    input.press(screenPlace(yes));
    frames(10);
    // A button that isn't interactable neither shrinks nor reports, so the scale is compared
    // exactly here.
    EXPECT_EQ(yes.localScale().x, 2);
    input.release();
    frames(2);
    EXPECT_TRUE(heard.empty());
}

// A click is first reported to the popup's owner, then the popup closes by itself. Clicks that come too early
// are ignored.
TEST_F(ButtonForwarderTest, ClosesAtAnyClickOnceItHasBeenSeen) {
    auto& closer = popup.add<PopupCloseCtrl>();
    closer.ClosePopupOnAnyBtnClick = true;
    closer.TimeToDestorySec = 0.5f;
    closer.SetCloseHandle([this](PopupCloseCtrl& sender, const ButtonEventHandler& args) {
        heard.push_back(args.m_arg + (sender.object().destroyed() ? " after" : " before"));
    });
    // The name is entered by hand so that closing the popup has something to remove.
    scene.shared<OpenPopups>().add("Test(Clone)");
    // `popup` is a plain reference and must not be used once the popup is closed; `ref` can still
    // be asked, and is false when the object is gone.
    const Ref<SceneObject> ref = popup;
    frame();
    heard.clear();
    tap(*popup.find("ButtonYes"));
    frames(30);
    // The early click is forwarded, but it isn't kept for later either: 30 frames on, the popup is
    // still open and needs a second tap.
    EXPECT_THAT(heard, ElementsAre("ButtonYes"));  // the click came too early to close the popup
    tap(*popup.find("ButtonYes"));
    EXPECT_THAT(heard, ElementsAre("ButtonYes", "ButtonYes", "ButtonYes before"));
    EXPECT_FALSE(ref);
    EXPECT_FALSE(scene.shared<OpenPopups>().IsOpenPopup("Test(Clone)"));
}

struct Listener : Tracked, PopUpListener {
    // Refers to the test's own list, which has to outlive the listener; entries stay readable
    // after a listener is gone.
    std::vector<std::string>& heard;
    explicit Listener(std::vector<std::string>& to) : heard(to) {}
    void handleOpenPopup(const std::string& name) override { heard.push_back("open " + name); }
    void handleClosePopup(const std::string& name) override { heard.push_back("close " + name); }
    void handleSendAnimationEvent(const std::string& sender, const std::string& aEvent) override {
        heard.push_back(sender + ": " + aEvent);
    }
};

TEST_F(ButtonForwarderTest, APopupMayCloseItselfAfterAWhile) {
    Listener listener(heard);
    auto gone = std::make_unique<Listener>(heard);
    auto& controller = popup.add<PopupController>();
    controller.AddListener(*gone);
    controller.AddListener(listener);
    // This listener is destroyed while still registered and before the opening is reported. The
    // controller must pass over it, so "open" is heard once and not twice.
    gone.reset();
    frame();
    controller.call("sendAnimationEvent", std::string_view("shown"));
    // The two waits bracket the closing: counted from the frame() above, the popup is still open
    // after 171 frames and closed after 186.
    frames(170);
    EXPECT_THAT(heard, ElementsAre("open Test(Clone)", "Test(Clone): shown"));
    frames(15);
    EXPECT_THAT(heard, ElementsAre("open Test(Clone)", "Test(Clone): shown", "close Test(Clone)"));
}

}  // namespace
