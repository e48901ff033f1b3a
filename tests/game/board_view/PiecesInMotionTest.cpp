#include "board_view/AnimationQueue.h"
#include "board_view/AreaSurface.h"
#include "engine/ui/Screen.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// Counts the vertices for which `says` is true.
template <class Says>
auto count(const std::vector<Vertex>& vertices, Says says) {
    return std::ranges::count_if(vertices, says);
}
bool isRound(const Vertex& vertex) { return vertex.colour.g == 255 && vertex.colour.b == 0; }
bool isInner(const Vertex& vertex) { return vertex.colour.g == 255 && vertex.colour.b == 255; }
bool isOutlined(const Vertex& vertex) { return vertex.uv2 != glm::vec2(0); }

AreaSurface surfaceOf(std::vector<Vec2> cells) { return buildEffectGeometry({3, 3, cells}, {3, 3, 1, 1}); }

}  // namespace

TEST(AreaSurface, SaysHowEachCornerMeetsItsNeighbours) {
    struct Case {
        std::vector<Vec2> cells;
        int triangles, round, inner, outlined;  // how many triangles there are in all, and of each kind
    };
    for (const Case& c :
        {Case{{}, 0, 0, 0, 0}, Case{{{1, 1}}, 8, 8, 0, 0}, Case{{{0, 0}, {1, 0}}, 16, 8, 0, 8},
            Case{{{0, 0}, {0, 1}, {1, 1}}, 25, 10, 1, 8}, Case{{{0, 0}, {1, 1}}, 18, 12, 2, 0}}) {
        const std::vector<Vertex> front = surfaceOf(c.cells).front;
        EXPECT_EQ(front.size(), static_cast<std::size_t>(3 * c.triangles)) << c.cells.size();
        EXPECT_EQ(count(front, isRound), 3 * c.round) << c.cells.size();
        EXPECT_EQ(count(front, isInner), 3 * c.inner) << c.cells.size();
        EXPECT_EQ(count(front, isOutlined), 3 * c.outlined) << c.cells.size();
    }
}

TEST(AreaSurface, ACellFillsFromThoseThatWereThere) {
    const std::vector<Vec2> cells = {{0, 1}, {1, 1}};
    const AreaSurface surface =
        buildEffectGeometry({3, 3, cells}, {3, 3, 1, 1}, [](int x, int) { return x == 1 ? 0.99f : 1; });
    for (const Vertex& vertex : surface.front)
        if (vertex.position.x > 0.4f) {
            EXPECT_EQ(vertex.colour.r, 0) << "its far side";
        }
    EXPECT_GT(count(surface.front, [](const Vertex& vertex) { return vertex.colour.r == 255; }), 24);
}

TEST(AnimationQueue, GoesRoundInItsLastClipAndHurriesWhenOthersWait) {
    Screen screen;
    screen.types.add<Animation, AnimationQueue>();
    const SceneObject& object = screen.show(R"({"AnimationQueue": {"first": "Idle"},
        "Animation": {"autoplay": false, "clips": {
            "Idle": {"wrap": "loop", "length": 3}, "Hit": {"length": 1}, "Rest": {"wrap": "loop", "length": 1}}}})");
    const auto& animation = *object.get<Animation>();
    auto& queue = *object.get<AnimationQueue>();
    const auto after = [&](int tenths) {
        for (int i = 0; i < tenths; ++i) screen.frame(0.1);
    };
    after(40);
    EXPECT_TRUE(animation.playing("Idle"));
    queue.AddClipsToQueue("Hit Rest");
    after(8);  // the clip in progress is played three times as fast to its end
    EXPECT_TRUE(animation.playing("Hit"));
    after(12);
    EXPECT_TRUE(animation.playing("Rest"));
    after(20);
    EXPECT_TRUE(animation.playing("Rest"));
}
