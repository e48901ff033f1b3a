/*
 * Reads templates from JSON, copies them into a scene and looks at how the parts of a copy find
 * each other. Paths in the JSON become references within the same tree, and errors in it are
 * reported while it is read, before any copy exists. The tests share the popup text, whose objects
 * and Badge components cover nested, inactive and disabled parts. The last two tests search such a
 * copy from the outside, by name, path, tag and type.
 */
#include "Stage.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

// Has one member for each kind of value that must be read and copied: plain ones, single
// references, lists and arrays of them, and a call bound by name.
struct Badge : Component {
    std::string text;
    Colour colour;
    Ref<SceneObject> icon;
    std::vector<Ref<Badge>> friends;
    std::array<Ref<SceneObject>, 2> sides;
    BoundCall onShow;
    void show(std::string_view what) { text = what; }
    void ring() const { onShow(); }
    RECORD(Badge, text, colour, icon, friends, sides, onShow)
    static constexpr auto methods() { return std::tuple{method("Show", &Badge::show)}; }
};

// Paths start at the object that holds the Badge: "." is that object itself and "../Other" is a
// sibling of Panel. Panel has two Badges, written as a list, of which the second is disabled.
constexpr const char* popup = R"({
    "at": [0, 0, 3],
    "rect": {"size": [200, 100]},
    "Badge": {"text": "root", "colour": "#ff0000", "icon": "Panel/Icon", "friends": ["Panel", "."], "sides": ["Panel", "Other"],
              "onShow": {"target": "Panel", "method": "Show", "text": "hello"}},
    "children": [
        {"name": "Panel", "rect": {"anchors": [0, 0, 1, 1], "size": [-20, -20]},
         "Badge": [{"icon": "../Other"}, {"enabled": false}],
         "children": [{"name": "Icon", "active": false, "tag": "Icon"}]},
        {"name": "Other", "scale": 2}]
})";

class TemplateTest : public testing::Test, protected Stage {
protected:
    // Reading knows components only by the types added here, so this must come before any read.
    TemplateTest() { types.add<Badge>(); }
    std::shared_ptr<Template> read(std::string_view text) {
        // The path serves the messages, and its last part names the root: "kit/Popup" gives
        // "Popup".
        return Template::read(parseJson(text, "kit/Popup"), "kit/Popup", types, nullptr);
    }
    ComponentTypes types;
};

TEST_F(TemplateTest, CopiesReferToTheirOwnParts) {
    const auto made = read(popup);
    SceneObject& copy = scene.instantiate(*made);
    EXPECT_EQ(copy.name(), "Popup(Clone)");
    const Badge& badge = *copy.get<Badge>();
    EXPECT_EQ(badge.icon.get(), copy.find("Panel/Icon"));
    // A reference to a component is written as the path of its object and leads to the first one
    // of that type there, the enabled Badge of Panel.
    EXPECT_EQ(badge.friends[0].get(), copy.find<Badge>("Panel"));
    EXPECT_EQ(badge.friends[1].get(), &badge);
    EXPECT_EQ(badge.sides[1].get(), copy.find("Other"));
    EXPECT_EQ(badge.colour, (Colour{1, 0, 0, 1}));
    EXPECT_EQ(copy.find<Badge>("Panel")->icon.get(), copy.find("Other"));
    EXPECT_FALSE(copy.find("Panel")->components()[1]->enabled());
    // Calls through the bound call of the copy, so the text must arrive in the copy's Panel and
    // not in the template's.
    badge.ring();
    EXPECT_EQ(copy.find<Badge>("Panel")->text, "hello");
    EXPECT_EQ(made->get<Badge>()->friends[0]->text, "");  // the template itself stays as it is
    // The anchors span the whole parent of 200 by 100, and the size is added to that: 200 - 20 and
    // 100 - 20.
    EXPECT_EQ(copy.find("Panel")->size(), glm::vec2(180, 80));
    EXPECT_EQ(copy.position().z, 3);
}

TEST_F(TemplateTest, MessagesNameTheFileTheObjectAndTheMember) {
    struct Case {
        const char* text;
        const char* message;
    };
    // Each message is matched as a part of the whole, so some cases give just the piece that
    // matters to them.
    for (const auto& [text, message] : {
             Case{R"({"Bagde": {}})", "kit/Popup: Popup has the unknown component 'Bagde'"},
             Case{R"({"colour": 1})", "kit/Popup: Popup has the unknown member 'colour'"},
             Case{R"({"children": [{"name": "A", "Badge": {"icon": "../B"}}]})",
                 "kit/Popup: Popup/A, Badge: icon leads to '../B', where no object is"},
             Case{R"({"Badge": {"colour": "red"}})", "where a colour such as"},
             Case{R"({"Badge": {"enabled": true, "onShow": {"methud": "Show"}}})",
                 "kit/Popup: Popup, Badge: onShow has no member 'methud'"},
             Case{R"({"Badge": {"friends": [".", 3]}})",
                 "friends[1] is 3, where the path of an object belongs"},
             Case{R"({"rect": {"size": [1]}})", "rect.size is [1], where a list of 2 numbers belongs"},
             Case{R"({"children": [{}]})", "children[0] has no name"},
         })
        try {
            read(text);
            // Reached only if reading did not throw; the text tells which case it was.
            ADD_FAILURE() << text;
        } catch (const DataError& error) {
            EXPECT_THAT(error.what(), HasSubstr(message));
        }
}

TEST_F(TemplateTest, SearchesSeeInactiveOnesBelowAnObjectButNotInTheWholeScene) {
    SceneObject& copy = scene.instantiate(*read(popup));
    EXPECT_NE(copy.find("Panel/Icon"), nullptr);
    // Takes a bare name and searches at any depth, whereas find goes down the given path step by
    // step.
    EXPECT_EQ(copy.findBelow("Icon"), copy.find("Panel/Icon"));
    EXPECT_EQ(copy.find("Panel/Nothing/Icon"), nullptr);
    // Icon is inactive, so the scene does not find it by name or tag, nor by its full path further
    // down, although the copy does.
    EXPECT_EQ(scene.find("Icon"), nullptr);
    EXPECT_EQ(scene.findTagged("Icon"), nullptr);
    EXPECT_EQ(scene.find("Panel"), copy.find("Panel"));
    EXPECT_EQ(scene.find("/Popup(Clone)/Panel"), copy.find("Panel"));
    EXPECT_EQ(scene.find("Popup(Clone)/Panel/Icon"), nullptr);
    // One on the root and two on Panel; the disabled one counts as well.
    EXPECT_EQ(copy.getAllBelow<Badge>().size(), 3u);
    EXPECT_EQ(copy.find("Panel/Icon")->getAbove<Badge>(), copy.find<Badge>("Panel"));
}

TEST_F(TemplateTest, APartThatCodeNeedsIsNamedWithItsTemplateWhenItIsMissing) {
    SceneObject& copy = scene.instantiate(*read(popup));
    // The messages below show the present name in the path, but still name the template by its own
    // name, Popup.
    copy.setName("current");
    EXPECT_EQ(&copy.need("Panel/Icon"), copy.find("Panel/Icon"));
    // A bare name that is no direct child is looked for further down, so "Icon" leads to the one
    // in Panel.
    EXPECT_EQ(&copy.need("Icon"), copy.find("Panel/Icon"));
    EXPECT_EQ(&copy.need<Badge>("Panel"), copy.find<Badge>("Panel"));
    EXPECT_EQ(&copy.need<Badge>(), copy.get<Badge>());
    const SceneObject& panel = copy.need("Panel");
    for (const auto& [ask, message] : {
             // Other is a sibling of Panel, and need looks only below the object it is asked of.
             std::pair<std::function<void()>, const char*>{[&] { (void)copy.need("Panel/Title"); },
                 "current lacks its part 'Panel/Title': see the template Popup"},
             {[&] { (void)panel.need("Other"); },
                 "current/Panel lacks its part 'Other': see the template Popup"},
             {[&] { (void)copy.need<Badge>("Other"); },
                 "current/Other lacks its part 'Badge': see the template Popup"},
         })
        EXPECT_THAT(ask, testing::ThrowsMessage<DataError>(message));
}

}  // namespace
