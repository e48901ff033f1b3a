#include "render/BezierMesh.h"
#include "render/BezierSpline.h"

#include "engine/ui/Screen.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PathTest : public testing::Test, protected Screen {
protected:
    BezierSpline& path(std::string_view members = "", bool loop = false) {
        return *show(fmt::format(R"({{"at": [5, 0, 0], "BezierSpline": {{"targetMesh": "." {}}},
            "BezierMesh": {{"spline": ".", "extrudeShape": ".", "loop": {}}}, "MeshRenderer": {{}},
            "ExtrudeShape": {{"targetMesh": ".", "segments": [{{"points": [[0, 0], [1, 0]]}}]}}}})",
                         members, loop))
                    .get<BezierSpline>();
    }
    static void expectNear(const glm::vec3& is, const glm::vec3& expected) {
        EXPECT_LT(glm::distance(is, expected), 1e-4f) << fmt::format(
            "{} {} {} instead of {} {} {}", is.x, is.y, is.z, expected.x, expected.y, expected.z);
    }
};

TEST_F(PathTest, RunsThroughItsJointsFromEndToEnd) {
    const BezierSpline& bent =
        path(R"(, "points": [[0, 0, 0], [0, 0, 1], [1, 0, 3], [2, 0, 3], [3, 0, 3], [4, 0, 3], [5, 0, 3]])");
    constexpr struct {
        float t;
        glm::vec3 at;
    } cases[] = {{-0.2f, {5, 0, 0}}, {0, {5, 0, 0}}, {0.5f, {7, 0, 3}}, {1, {10, 0, 3}}, {1.5f, {10, 0, 3}}};
    for (const auto& [t, at] : cases) expectNear(bent.GetPoint(t), at);
    expectNear(bent.GetTangent(0), {0, 0, 1});  // the tangent turns with the path
    expectNear(bent.GetTangent(1), {1, 0, 0});
    expectNear(bent.GetNormal(0.5f), {0, 1, 0});
}

TEST_F(PathTest, AHandleLeadsTheOneAcrossItsJoint) {
    using enum BezierControlPointMode;
    BezierSpline& line = path();
    line.AddCurve();
    for (int i = 4; i < 7; ++i) expectNear(line.GetControlPoint(i), {0, 0, i});
    line.SetControlPoint(2, {0, 3, 3});
    expectNear(line.GetControlPoint(4), {0, -1, 3});  // `Aligned` keeps the handle's length
    line.SetControlPointMode(3, Mirrored);
    expectNear(line.GetControlPoint(4), {0, -3, 3});
    line.SetControlPointMode(3, Free);
    line.SetControlPoint(4, {1, 0, 3});
    expectNear(line.GetControlPoint(2), {0, 3, 3});
    line.SetControlPoint(3, {0, 0, 4});  // a joint moves both of its handles
    expectNear(line.GetControlPoint(2), {0, 3, 4});
    expectNear(line.GetControlPoint(4), {1, 0, 4});
    line.RemoveCurve();
    line.RemoveCurve();
    EXPECT_EQ(line.ControlPointCount(), 4);
}

TEST_F(PathTest, AClosedPathEndsWhereItBeginsAndHasNoCaps) {
    BezierSpline& ring = path("", true);
    ring.AddCurve();
    ring.SetControlPoint(0, {1, 1, 1});
    expectNear(ring.GetControlPoint(6), {1, 1, 1});
    ring.SetControlPointScale(6, {2, 2, 2});
    expectNear(ring.GetScale(0), {2, 2, 2});
    auto& mesh = *ring.object().get<BezierMesh>();
    mesh.BuildMesh();
    EXPECT_FALSE(mesh.closeEnds);
    EXPECT_EQ(ring.object().get<MeshRenderer>()->mesh().vertices.size(), 2u * 61);
}

TEST_F(PathTest, ARibbonIsAsLongAsItsPath) {
    const BezierSpline& line = path();
    frame();
    const Mesh& ribbon = line.object().get<MeshRenderer>()->mesh();
    ASSERT_EQ(ribbon.vertices.size(), 62u + 4);  // each end adds two corners without a triangle
    EXPECT_EQ(ribbon.triangles.size(), 180u);
    expectNear(ribbon.vertices[1].position, {1, 0, 0});
    EXPECT_EQ(ribbon.vertices[1].uv, glm::vec2(1, 0));
    expectNear(ribbon.vertices[61].position, {1, 0, 3});
    EXPECT_NEAR(ribbon.vertices[61].uv.y, 3, 1e-4);
    expectNear(ribbon.vertices[30].normal, {0, 1, 0});
}

TEST(Triangulate2D, FillsAnOutlineWhicheverWayItRuns) {
    using Points = std::vector<glm::vec2>;
    const Points square{{0, 0}, {1, 0}, {1, 1}, {0, 1}}, other{{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    EXPECT_THAT(BezierMesh::Triangulate2D(square, false), ElementsAre(3, 2, 1, 1, 0, 3));
    EXPECT_THAT(BezierMesh::Triangulate2D(square, true), ElementsAre(2, 3, 1, 0, 1, 3));
    EXPECT_THAT(BezierMesh::Triangulate2D(other, false), ElementsAre(0, 1, 2, 2, 3, 0));
    EXPECT_THAT(BezierMesh::Triangulate2D(Points{{0, 0}, {1, 0}, {2, 0}}, false), IsEmpty());
    EXPECT_THAT(BezierMesh::Triangulate2D(Points{{0, 0}, {1, 0}}, false), IsEmpty());
}

}  // namespace
