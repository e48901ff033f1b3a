/*
 * Drives a pager of three pages with drags and direct calls, and checks which page it ends on and
 * where its parts come to rest. The view is 1000 wide in the middle of the screen, so the drags
 * start at its centre (960, 540). A drag or ScrollToPage chooses the page at once, and the slide
 * to it takes further frames. Tests that look at the final position therefore call settle first.
 */
#include "widgets/HorizontalScrollPages.h"

#include "engine/ui/Screen.h"
#include "popups/PopupComponents.h"

#include <gtest/gtest.h>

namespace {

class HorizontalScrollPagesTest : public testing::Test, protected Screen {
protected:
    // The lambda runs while the fixture is built. The types must be registered before show reads
    // the template, and the frame lets the pager set itself up before a test uses it.
    HorizontalScrollPages& pages = [this]() -> HorizontalScrollPages& {
        addPopupComponents(types);
        SceneObject& canvas = show(R"({"Canvas": {}, "children": [
            {"name": "View", "rect": {"size": [1000, 600]}, "RectMask": {},
             "HorizontalScrollPages": {"content": "Shown", "pages": "Shown/Pages", "NumberPages": 3}, "children": [
              {"name": "Shown", "rect": {"anchors": [0, 0, 1, 1], "size": [0, 0]}, "children": [
               {"name": "Pages", "rect": {"anchors": [0, 0, 1, 1], "size": [0, 0]}, "children": [
                {"name": "List", "active": false, "rect": {"anchors": [0, 0, 1, 1], "size": [0, 0]},
                 "ScrollView": {"content": "Rows", "horizontal": false}, "Image": {}, "children": [
                 {"name": "Rows", "rect": {"anchors": [0, 1, 1, 1], "pivot": [0.5, 1], "size": [0, 2000]}}]}]}]}]}]})");
        frame();
        return *canvas.find<HorizontalScrollPages>("View");
    }();
    void settle() { frames(120); }
};

TEST_F(HorizontalScrollPagesTest, ASwipeOrALongDragTurnsAPage) {
    struct Drag {
        const char* what;
        int from;
        glm::vec2 by;
        int steps, to;
    };
    // These are the numbers of steps for one drag, so the same distance is faster with fewer. A
    // quarter of the page (250) turns it only when quick, 420 turns it even slowly, and 600 still
    // turns just one.
    constexpr int quick = 5, slow = 40;
    for (const Drag& each : {
             Drag{"a swipe", 0, {-250, 0}, quick, 1},
             Drag{"the same, slowly", 0, {-250, 0}, slow, 0},
             Drag{"a long way", 0, {-420, 0}, slow, 1},
             Drag{"a long swipe turns one page", 0, {-600, 0}, quick, 1},
             Drag{"back", 2, {250, 0}, quick, 1},
             Drag{"up rather than on", 1, {-250, 280}, quick, 1},
             Drag{"beyond the first page", 0, {600, 0}, slow, 0},
             Drag{"beyond the last page", 2, {-250, 0}, quick, 2},
         }) {
        SCOPED_TRACE(each.what);
        pages.ScrollToPage(each.from);
        settle();
        drag({960, 540}, glm::vec2(960, 540) + each.by, each.steps);
        EXPECT_EQ(pages.GetCurrentPage(), each.to);
        settle();
        // During a slide the content is moved, but at rest it is back at 0 and the strip below it
        // carries the whole offset, such as -2000 for page 2.
        EXPECT_NEAR(pages.content()->anchoredPosition().x, 0, 0.01f);
        EXPECT_EQ(pages.content()->find("Pages")->anchoredPosition().x, -1000 * each.to);
    }
}

TEST_F(HorizontalScrollPagesTest, AListOnAPageTakesTheWayUpAndDownAlone) {
    SceneObject& list = *pages.content()->find("Pages/List");
    list.setActive(true);
    frame();
    drag({960, 540}, {960, 740}, 20);
    EXPECT_EQ(pages.GetCurrentPage(), 0);
    EXPECT_GT(list.find("Rows")->anchoredPosition().y, 100);
    settle();
    // This drag also begins on the list, but goes 260 sideways and only 20 upwards, so the pager
    // takes it.
    drag({960, 540}, {700, 560}, 5);
    EXPECT_EQ(pages.GetCurrentPage(), 1);
}

TEST_F(HorizontalScrollPagesTest, APageSlidesInWithoutAJump) {
    std::vector<int> heard;
    pages.OnSwitchPageIndex.connect([&](int page) { heard.push_back(page); });
    const SceneObject& strip = *pages.content()->find("Pages");
    const float before = strip.position().x;
    pages.ScrollToPage(1);
    // The page has changed already, yet the strip must not move on screen until a frame has
    // passed.
    EXPECT_NEAR(strip.position().x, before, 0.01f);
    pages.ScrollToPage(1);
    // The pages are 0 to 2, so 3 is ignored. So is the second call for page 1, which leaves one
    // report in all.
    pages.ScrollToPage(3);
    frame();
    EXPECT_LT(strip.position().x, before);
    EXPECT_EQ(heard, std::vector{1});
}

TEST_F(HorizontalScrollPagesTest, ItIsLockedByOthersAndTellsWhenItMoves) {
    std::string told;
    pages.OnMovementStarted.connect(pages, [&] { told += "moves "; });
    pages.OnMovementEndeded.connect(pages, [&] { told += "rests "; });
    const auto swipe = [&] {
        drag({960, 540}, {700, 540});
        settle();
        return pages.GetCurrentPage();
    };
    pages.SetFixedScrollMode(true);
    pages.ScrollToPage(1);
    // The fixed mode stops both ways of turning: neither the call before nor the swipe changes the
    // page or reports a movement.
    EXPECT_EQ(swipe(), 0);
    EXPECT_EQ(told, "");
    pages.SetFixedScrollMode(false);
    // This lock holds off touches only. ScrollToPage still works, and after its slide the lock is
    // gone, so the last swipe gets from page 1 to 2.
    HorizontalScrollPages::SetDisableTouchMode(true);
    EXPECT_EQ(swipe(), 0);
    pages.ScrollToPage(1);
    settle();
    EXPECT_EQ(told, "moves rests ");
    EXPECT_EQ(swipe(), 2);  // touches count again
    pages.SetIndexPage(1);
    pages.ScrollToPage(1);
    EXPECT_EQ(pages.GetCurrentPage(), 1);
}

}  // namespace
