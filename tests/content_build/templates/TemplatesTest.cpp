#include "templates/Templates.h"

#include "content_build/Folder.h"

#include <gmock/gmock.h>

namespace {

constexpr std::string_view button = R"({
    "rect": {"size": [300, 100], "pivot": [0.5, 0]},
    "Image": {"sprite": "ui/button"},
    "children": [{"name": "Text", "Text": {"size": 48, "colour": "@sea.dark"}}],
    "parameters": {"label": "Text:Text.text", "look": [":Image.sprite", "Text:tag"]}
})";

std::string flat(const std::map<std::string, Json>& templates, const std::string& key) {
    return templates.at("Assets/Bundles/" + key).dump();
}

TEST(Templates, SayOnlyWhatIsTheirOwn) {
    const ContentFolder folder{{"templates/kit/_Button.json", button}, {"templates/popup/Quit.json", R"({
        "children": [
            {"name": "Panel", "children": [{"extends": "kit/_Button", "name": "ButtonPlay", "label": "Leave"}]},
            {"extends": "kit/_Button", "look": "ui/red", "rect": {"size": [90, 90]}, "Image": {"colour": "@sea/50"},
             "children": [{"name": "Badge"}]}],
        "set": {"Panel/ButtonPlay/Text": {"Text": {"size": 40}}},
        "add": {"Panel": [{"name": "Last"}]}
    })"}};
    const auto templates = readTemplates(folder.content());
    EXPECT_EQ(templates.size(), 1u);  // parts of the kit are no templates of their own
    EXPECT_EQ(flat(templates, "popup/Quit"), Json::parse(R"({"children": [
        {"name": "Panel", "children": [
            {"rect": {"size": [300, 100], "pivot": [0.5, 0]}, "Image": {"sprite": "ui/button"},
             "children": [{"name": "Text", "Text": {"size": 40, "colour": "#006666", "text": "Leave"}}],
             "name": "ButtonPlay"},
            {"name": "Last"}]},
        {"rect": {"size": [90, 90], "pivot": [0.5, 0]}, "Image": {"sprite": "ui/red", "colour": "#00ffff7f"},
         "children": [{"name": "Text", "Text": {"size": 48, "colour": "#006666"}, "tag": "ui/red"}, {"name": "Badge"}],
         "name": "Button"}]})")
                                                 .dump());
}

TEST(Templates, PartsHandOnWhatTheirPartsOffer) {
    const ContentFolder folder{{"templates/kit/_Button.json", button},
        {"templates/kit/_Green.json", R"({"extends": "kit/_Button", "look": "ui/green"})"},
        {"templates/kit/_Popup.json", R"({"children": [{"extends": "kit/_Green", "name": "Close"}],
            "parameters": {"close": "Close:label"}})"},
        {"templates/Quit.json",
            R"({"extends": "kit/_Popup", "close": "Stay", "set": {"Close": {"look": "ui/red"}}})"}};
    const std::string quit = flat(readTemplates(folder.content()), "Quit");
    EXPECT_THAT(quit, testing::HasSubstr(R"("text":"Stay")"));
    EXPECT_THAT(quit, testing::HasSubstr(R"({"sprite":"ui/red"})"));
    EXPECT_THAT(quit, testing::Not(testing::HasSubstr("parameters")));
}

TEST(Templates, AFamilyIsOneRow) {
    const ContentFolder folder{{"templates/board/_ball.json", R"({"SpriteRenderer": {"colour": "#ffffff"}})"},
        {"templates/board/families.json", R"({
            "sets": {"colour": {"red": {"tint": "#f00"}, "blue": {"tint": "#00f"}}},
            "templates": {"ball-{colour}": {"extends": "board/_ball", "SpriteRenderer": {"colour": "{tint}"}}}})"}};
    const auto templates = readTemplates(folder.content());
    EXPECT_THAT(flat(templates, "board/ball-red"), testing::HasSubstr(R"({"colour":"#f00"})"));
    EXPECT_THAT(flat(templates, "board/ball-blue"), testing::HasSubstr(R"({"colour":"#00f"})"));
}

TEST(Templates, MessagesNameTheFileAndTheObject) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"({"extends": "A"})", "templates/A.json extends itself"},
        {R"({"extends": "kit/Panel"})", "templates/kit/Panel.json is extended"},
        {R"({"set": {"Panel/Icon": {}}})", "templates/A.json names 'Panel/Icon', but there is no 'Panel'"},
        {R"({"children": [{}]})", "templates/A.json has a child without a name"},
        {R"({"children": [{"name": "B", "add": {"C": []}}]})",
            "templates/A.json: B names 'C', but there is no 'C'"},
        {R"({"Image": {"colour": "@see"}})", "templates/A.json names '@see', which is not in the palette"},
        {R"({"children": 3})", "templates/A.json has children that are no list"},
        {R"({"Image": )", "A.json"},
    };
    for (const auto& [text, message] : cases) {
        const ContentFolder folder{{"templates/A.json", text}};
        EXPECT_THAT(faultOf([&] { readTemplates(folder.content()); }), testing::HasSubstr(message)) << text;
    }
}

TEST(Templates, AllWrongOnesAreNamedAtOnceAndWhatTheyShareOnce) {
    const ContentFolder folder{{"templates/Good.json", "{}"},
        {"templates/kit/_Blue.json", R"({"Image": {"colour": "@see"}})"},
        {"templates/A.json", R"({"extends": "kit/_Blue"})"},
        {"templates/B.json", R"({"children": [{"extends": "kit/_Blue"}]})"},
        {"templates/C.json", R"({"children": [{}]})"}, {"templates/D.json", R"({"extends": "C"})"}};
    const auto fault = [&] { return faultOf([&] { readTemplates(folder.content()); }); };
    EXPECT_EQ(fault(), "wrong templates:\n"
                       "templates/C.json has a child without a name\n"
                       "templates/kit/_Blue.json names '@see', which is not in the palette");

    folder.add("templates/kit/_Blue.json", "{");
    folder.add("templates/families.json", "[");
    EXPECT_THAT(fault(), testing::AllOf(testing::HasSubstr("_Blue.json"), testing::HasSubstr("families.json"),
                             testing::Not(testing::HasSubstr("extended"))));
}

}  // namespace
