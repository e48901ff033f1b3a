/*
 * Shows up to 500 rows in a window 500 high and checks that the list keeps objects only for those
 * in sight. The list asks fill to dress an object for a place, and the fixture's fill names the
 * object after that place. The tests can then read from the names which rows are visible, after a
 * frame has let the list arrange them. Further tests cover the pinned row, the picture in the free
 * space and presses on buttons.
 */
#include "widgets/LongList.h"

#include "engine/ui/Screen.h"
#include "popups/PopupComponents.h"
#include "ui/ScrollView.h"
#include "widgets/ClickButton.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// A list in a window that shows five rows, each 100 high.
class LongListTest : public testing::Test, protected Screen {
protected:
    LongListTest() {
        addPopupComponents(types);
        SceneObject& canvas = show(R"({"Canvas": {}, "children": [
            {"name": "View", "rect": {"size": [800, 500]}, "ScrollView": {"content": "Content", "horizontal": false},
             "LongList": {"spacing": 0}, "children": [
              {"name": "Content", "rect": {"anchors": [0, 1, 1, 1], "pivot": [0.5, 1], "size": [0, 0]}}]}]})");
        view = canvas.find<ScrollView>("View");
        list = canvas.find<LongList>("View");
        row = look(100, types);
        list->fill = [this](SceneObject& object, std::size_t place) {
            object.setName(std::to_string(place));
            ++filled;
        };
    }
    static LongList::Look look(float height, const ComponentTypes& types) {
        const std::string json = fmt::format(R"({{"ClickButton": {{}}, "Image": {{}},
            "rect": {{"size": [800, {}]}}}})",
            height);
        return Template::read(parseJson(json, "Row"), "Row", types, nullptr);
    }
    void scrollTo(float y) {
        view->content()->setAnchoredPosition({0, y});
        frame();
    }
    // Gives the names of the visible rows from top to bottom. It looks below the view as well as
    // below the content, because a pinned row hangs on the view itself. Heights are negated so
    // that sorting puts the topmost first.
    std::vector<std::string> seen() {
        std::vector<std::pair<float, std::string>> rows;
        for (const SceneObject* holder : {view->content(), &view->object()})
            for (const auto& each : holder->children())
                if (each->active() && each.get() != view->content())
                    rows.emplace_back(-each->position().y, each->name());
        std::ranges::sort(rows);
        std::vector<std::string> names;
        for (auto& [y, name] : rows) names.push_back(std::move(name));
        return names;
    }
    ScrollView* view = nullptr;
    LongList* list = nullptr;
    LongList::Look row;
    int filled = 0;
};

TEST_F(LongListTest, AHandfulOfRowsShowsFiveHundred) {
    list->show(std::vector(500, row));
    frame();
    EXPECT_THAT(seen(), ElementsAre("0", "1", "2", "3", "4"));
    scrollTo(250);
    // The window now covers 250 to 750, which cuts through rows 2 and 7. Six rows are the most it
    // can touch, hence the limit of six objects below.
    EXPECT_THAT(seen(), ElementsAre("2", "3", "4", "5", "6", "7"));
    for (float y = 250; y < 49500; y += 333) scrollTo(y);
    scrollTo(49500);
    EXPECT_THAT(seen(), ElementsAre("495", "496", "497", "498", "499"));
    EXPECT_LE(view->content()->children().size(), 6u);

    filled = 0;
    frames(3);
    // Frames without scrolling must not fill anything again. Only refresh does, and just for the
    // five rows in sight.
    EXPECT_EQ(filled, 0);
    list->refresh();
    frame();
    EXPECT_EQ(filled, 5);
}

TEST_F(LongListTest, APictureFillsWhatFewRowsLeaveFree) {
    SceneObject& picture = scene.create("Below", &view->object());
    picture.makeRectangle();
    picture.setSize({400, 200});
    frame();
    EXPECT_FALSE(picture.active()) << "before the list is known";
    list->show(std::vector(1, row));
    frame();
    EXPECT_TRUE(picture.active());
    EXPECT_FLOAT_EQ(picture.anchoredPosition().y, -50);  // in the middle of the 400 units below the row
    // The free 400 units would allow twice the size, but the picture grows only to 1.3. With three
    // rows 200 units are left and it shrinks to 0.8, and with four it gives way.
    EXPECT_FLOAT_EQ(picture.localScale().x, 1.3f);
    list->show(std::vector(3, row));
    frame();
    EXPECT_FLOAT_EQ(picture.localScale().x, 0.8f);
    list->show(std::vector(4, row));
    frame();
    EXPECT_FALSE(picture.active());
}

TEST_F(LongListTest, RowsMayDifferInHeight) {
    const LongList::Look high = look(300, types);
    list->show({row, high, row, high, row});
    frame();
    // The rows begin at 0, 100, 400, 500 and 800. Row 3 starts exactly at the lower rim and so
    // isn't shown yet.
    EXPECT_THAT(seen(), ElementsAre("0", "1", "2"));
    scrollTo(400);
    EXPECT_THAT(seen(), ElementsAre("2", "3", "4"));
}

TEST_F(LongListTest, OnesOwnRowSticksToTheRim) {
    list->show(std::vector(500, row));
    list->pin(20);
    frame();
    // Row 20 is still far below, so it sticks to the lower rim and covers row 4. Both have the
    // same height on the screen, so their order is left open.
    EXPECT_THAT(
        seen(), ElementsAre("0", "1", "2", "3", testing::AnyOf("4", "20"), testing::AnyOf("4", "20")));
    scrollTo(1800);
    // The window from 1800 to 2300 contains row 20 in its own place, and it must not appear a
    // second time.
    EXPECT_THAT(seen(), ElementsAre("18", "19", "20", "21", "22"));
    scrollTo(3000);
    // The list has now moved past row 20, so it sticks to the upper rim. As the view's last child
    // it is drawn over the others.
    EXPECT_EQ(view->object().children().back()->name(), "20");
    EXPECT_FLOAT_EQ(view->object().children().back()->anchoredPosition().y, 0);
}

TEST_F(LongListTest, AButtonTellsTheRowInWhichItWasPressed) {
    std::size_t pressed = 0;
    list->OnPress.connect(*list, [&](std::size_t place, const std::string&) { pressed = place; });
    list->show(std::vector(500, row));
    frame();
    scrollTo(700);
    tap({960, 540});
    // The tap hits the middle of the window, 250 below its top. With 700 scrolled away that is
    // 950, inside row 9.
    EXPECT_EQ(pressed, 9u);
}

TEST_F(LongListTest, WhoTakesOneAfterTheOtherPressesTheSameRowAgain) {
    constexpr glm::vec2 first{960, 740};
    std::size_t left = 5;
    // The handler replaces the list while the press is still being reported. The next tap comes at
    // once and must reach the new first row, taking away exactly one more.
    list->OnPress.connect(
        *list, [&](std::size_t, const std::string&) { list->show(std::vector(--left, row)); });
    list->show(std::vector(left, row));
    frame();
    while (left > 0) {
        const std::size_t before = left;
        tapAtOnce(first);
        ASSERT_EQ(left, before - 1);
    }
}

}  // namespace
