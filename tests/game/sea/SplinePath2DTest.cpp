#include "scene/Scene.h"
#include "sea/UISplinePath2D.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using enum AnchorStatus;

// The points as "x,y x,y", rounded to hundredths.
std::string pointsOf(const SplinePath2D& path) {
    std::string text;
    for (int i = 0; i < path.PointCount(); ++i)
        text += fmt::format("{}{:.4g},{:.4g}", i == 0 ? "" : " ", std::round(path[i].x * 100) / 100 + 0.f,
            std::round(path[i].y * 100) / 100 + 0.f);
    return text;
}

SplinePath2D straight(float length) {
    SplinePath2D path({0, 0, 0}, FREE);
    for (int i = 0; i < 4; ++i) path.MovePoint(i, {length * static_cast<float>(i) / 3, 0, 0}, true);
    return path;
}

TEST(SplinePath2D, HandlesFollowTheirAnchorAsItSays) {
    SplinePath2D path({0, 0, 0}, LOCK);
    EXPECT_EQ(pointsOf(path), "-1,0 -0.5,0.5 -0.5,-0.5 1,0");
    path.AddSegment({3, 0, 0}, LOCK);
    EXPECT_EQ(pointsOf(path), "-1,0 -0.5,0.5 -0.5,-0.5 1,0 2.5,0.5 2,0 3,0");
    path.MovePoint(2, {1, -1, 0});
    EXPECT_EQ(pointsOf(path), "-1,0 -0.5,0.5 1,-1 1,0 1,1.58 2,0 3,0") << "the other side keeps its length";
    path.SetAnchorStatus(3, FREE);
    path.MovePoint(2, {0, 0, 0});

    EXPECT_NEAR(path[4].y, 1.58, 0.01);
    path.SetAnchorStatus(3, CORNER);
    EXPECT_EQ(pointsOf(path), "-1,0 -0.5,0.5 1,0 1,0 1,0 2,0 3,0");
    path.SetAnchorStatus(3, LOCK);
    EXPECT_EQ(pointsOf(path), "-1,0 -0.5,0.5 0,0 1,0 2,0 2,0 3,0");
    path.MovePoint(3, {1, 1, 0});
    EXPECT_EQ(pointsOf(path), "-1,0 -0.5,0.5 0,1 1,1 2,1 2,0 3,0") << "they go along";
    path.setAutoSetControlPoints(true);
    const std::string before = pointsOf(path);
    path.MovePoint(2, {7, 7, 0});
    EXPECT_EQ(pointsOf(path), before);
}

TEST(SplinePath2D, SegmentsComeAndGo) {
    SplinePath2D path = straight(3);
    path.DeleteSegment(0);
    EXPECT_EQ(path.SegmentCount(), 1) << "the last one stays";
    path.SplitSegment({1.5, 0, 0}, 0, CORNER);
    EXPECT_EQ(pointsOf(path), "0,0 1,0 1.5,0 1.5,0 1.5,0 2,0 3,0");
    path.setClosed(true);
    EXPECT_EQ(path.SegmentCount(), 3);
    EXPECT_EQ(pointsOf(path), "0,0 1,0 1.5,0 1.5,0 1.5,0 2,0 3,0 4,0 -1,0");
    path.setClosed(false);
    path.DeleteSegment(3);
    EXPECT_EQ(pointsOf(path), "0,0 1,0 2,0 3,0");
    path.DeleteSegment(99);
    EXPECT_FALSE(path.GetPointsInSegment(1));
}

TEST(SplinePath2D, PointsLieEvenlyAlongIt) {
    const std::vector<glm::vec3> even = straight(1).GetEquidistancePoints(0.1f, 1);
    ASSERT_GE(even.size(), 10u);
    for (std::size_t i = 0; i < even.size(); ++i) EXPECT_NEAR(even[i].x, 0.1 * static_cast<double>(i), 1e-4);
    EXPECT_NEAR(straight(3).pointDistances(1).back(), 3, 1e-4);
}

TEST(UISplinePath2D, KnowsWhereOneIsOnTheWay) {
    Clock clock{Clock::Drive::byHand};
    Tweens tweens;
    Routines routines(clock);
    Scene scene(clock, tweens, routines);
    auto& way = scene.create("Way").add<UISplinePath2D>();
    way.path = straight(10);
    struct Case {
        float part, distance;
        bool loops;
        float at;
    };
    for (const auto& [part, distance, loops, at] : {Case{0.25f, 2.5f, false, 2.5f},
             {1.25f, 2.5f, false, 2.5f}, {1, 12, false, 10}, {0.2f, 12, true, 2}, {0, 0, false, 0}}) {
        EXPECT_NEAR(way.GetPointByPercent(part).x, at, 0.1);
        EXPECT_NEAR(way.GetPointByDistance(distance, loops).x, at, 0.1);
    }
    EXPECT_EQ(MoveOnPath::GetQuinticBezierPoint(
                  0.5f, {glm::vec3(16, 0, 0), {0, 4, 0}, {0, 0, 0}, {0, 4, 0}, {16, 0, 0}}),
        glm::vec3(2, 2, 0));
}

}  // namespace
