/*
 * Types into two text fields through the simulated keyboard and checks what they keep, what they
 * report and which of them has the focus. Each field has its own signals for a confirmed or
 * cancelled edit, while showing and hiding go through events shared by the whole scene.
 */
#include "engine/ui/Screen.h"
#include "input/Typing.h"
#include "popups/PopupComponents.h"
#include "widgets/KeyBoardPluginComponent.h"

#include <gmock/gmock.h>

namespace {

class KeyBoardTest : public testing::Test, protected Screen {
protected:
    // This stands above the canvas because members are built in order, and show needs the
    // component types.
    const bool known = (addPopupComponents(types), true);
    SceneObject& canvas = show(R"({"Canvas": {}, "children": [
        {"name": "Name", "rect": {"size": [300, 80]}, "Image": {}, "KeyBoardPluginComponent": {"text": "Ann", "mostCharacters": 8}},
        {"name": "Club", "rect": {"size": [300, 80], "at": [0, 200]}, "Image": {}, "KeyBoardPluginComponent": {}}]})");
    KeyBoardPluginComponent& name = *canvas.find<KeyBoardPluginComponent>("Name");
    KeyBoardPluginComponentEvents& events = scene.shared<KeyBoardPluginComponentEvents>();
    void write(const std::string& text, Key end) {
        name.ShowKeyboard();
        frame();
        strikeKeys(input, text);
        frame();
        input.pressKey(end);
        frame();
    }
};

TEST_F(KeyBoardTest, NamesTakeLettersOfEveryAlphabetUpToTheirLength) {
    events.OnlyLetters = true;
    name.SetText("");
    // The digit, the space and the brackets fall out, and the eighth letter, g, fills the field.
    // The limit counts letters, not the two bytes of a Cyrillic one.
    write("ab1c дж<>ефghi", Key::enter);
    EXPECT_EQ(name.GetText(), "abcджефg");
}

TEST_F(KeyBoardTest, TheBackKeyReturnsToWhatWasConfirmedLast) {
    std::vector<std::string> heard;
    name.onEndEdit.connect([&] { heard.push_back("done " + name.GetText()); });
    name.onEndCancel.connect([&] { heard.push_back("cancelled " + name.GetText()); });
    events.keyBoardHide.connect([&] { heard.emplace_back("hidden"); });
    // The text from the template counts as confirmed, so the first cancel gives back "Ann". After
    // "Anne" is confirmed, the next cancel returns to that.
    write("a", Key::back);
    write("e", Key::enter);
    write("tte", Key::back);
    EXPECT_THAT(heard,
        testing::ElementsAre("cancelled Ann", "hidden", "done Anne", "hidden", "cancelled Anne", "hidden"));
}

TEST_F(KeyBoardTest, OneFieldHasTheKeyboard) {
    int shown = 0;
    events.keyBoardShow.connect([&] { ++shown; });
    tap(name.object());
    const auto& club = *canvas.find<KeyBoardPluginComponent>("Club");
    tap(club.object());
    EXPECT_FALSE(name.isFocused());
    EXPECT_TRUE(club.isFocused());
    EXPECT_EQ(shown, 2);
}

}  // namespace
