#include "navigation/NavMesh.h"

#include <gmock/gmock.h>

namespace {

using Ground = std::vector<NavTriangle>;

// A rectangle, its corners clockwise from above.
void addFloor(Ground& ground, glm::vec2 from, glm::vec2 to, float y = 0) {
    const glm::vec3 a(from.x, y, from.y), b(from.x, y, to.y), c(to.x, y, to.y), d(to.x, y, from.y);
    ground.push_back({a, b, c});
    ground.push_back({a, c, d});
}

// Two meadows side by side with a bridge at one end, and one that nobody can reach.
Ground meadows() {
    Ground ground;
    addFloor(ground, {0, 0}, {20, 40});
    addFloor(ground, {30, 0}, {50, 40});
    addFloor(ground, {20, 35}, {30, 40});
    addFloor(ground, {100, 0}, {120, 20});
    return ground;
}

TEST(NavMesh, TheNearestPointLiesOnTheGroundWithinTheRadius) {
    NavMesh mesh;
    EXPECT_EQ(mesh.nearest({5, 0, 5}, 100), std::nullopt);
    mesh.update(meadows());
    const std::optional<glm::vec3> here = mesh.nearest({5, 1, 5}, 2);
    ASSERT_TRUE(here);
    EXPECT_NEAR(here->x, 5, 0.01f);
    EXPECT_NEAR(here->y, 0, 0.05f);
    EXPECT_EQ(mesh.nearest({-4, 0, 5}, 2), std::nullopt);
    // The mesh ends a body's width before the ground does.
    EXPECT_NEAR(mesh.nearest({-4, 0, 5}, 5)->x, 0.4f, 0.3f);
    EXPECT_EQ(mesh.nearest({25, 0, 10}, 5), std::nullopt);
    EXPECT_EQ(mesh.nearest({4.9f, 4.9f, 4.9f}, 4.8f), std::nullopt);
}

TEST(NavMesh, OnlyGroundThatFacesUpAndIsNotTooSteepCarries) {
    const NavTriangle up{{0, 0, 0}, {0, 0, 20}, {20, 0, 0}};
    const struct {
        NavTriangle triangle;
        bool carries;
    } cases[] = {{up, true}, {{up.a, up.c, up.b}, false}, {{{0, 0, 0}, {0, 10, 20}, {20, 0, 0}}, true},
        {{{0, 0, 0}, {0, 30, 20}, {20, 0, 0}}, false}};
    for (const auto& [triangle, carries] : cases) {
        NavMesh mesh;
        mesh.update(std::span(&triangle, 1));
        EXPECT_EQ(mesh.nearest((triangle.a + triangle.b + triangle.c) / 3.f, 1).has_value(), carries);
    }
}

TEST(NavMesh, PathsLeadAroundAndAsNearAsOneCanGet) {
    NavMesh mesh;
    mesh.update(meadows());
    const std::optional<NavPath> around = mesh.path({10, 0, 5}, {40, 0, 5});
    ASSERT_TRUE(around);
    EXPECT_TRUE(around->complete);
    EXPECT_GE(around->corners.size(), 4u);
    EXPECT_GT(around->corners[1].z, 34);
    EXPECT_NEAR(around->corners.back().x, 40, 0.01f);

    const std::optional<NavPath> near = mesh.path({10, 0, 5}, {110, 0, 5});
    ASSERT_TRUE(near);
    EXPECT_FALSE(near->complete);
    EXPECT_NEAR(near->corners.back().x, 49.6f, 0.3f);
    EXPECT_FALSE(mesh.path({10, 0, 5}, {25, 0, 5}));
}

TEST(NavMesh, OnlyChangedGroundIsBuiltAnew) {
    NavMesh mesh;
    Ground ground = meadows();
    const int all = mesh.update(ground);
    EXPECT_EQ(mesh.update(ground), 0);
    addFloor(ground, {20, 2}, {30, 5});  // a second bridge
    const int changed = mesh.update(ground);
    EXPECT_GT(changed, 0);
    EXPECT_LT(changed, all / 2);
    EXPECT_LT(mesh.path({10, 0, 5}, {40, 0, 5})->corners[1].z, 6);
    mesh.update({});
    EXPECT_TRUE(mesh.empty());
    EXPECT_EQ(mesh.nearest({5, 0, 5}, 5), std::nullopt);
}

TEST(NavMesh, WhatAnotherHasBuiltNeedsNoBuilding) {
    Ground one;
    addFloor(one, {0, 0}, {20, 40});
    NavMesh mesh, built;
    mesh.update(one);
    built.update(meadows());
    const std::vector<glm::vec3> way = built.path({10, 0, 5}, {40, 0, 5})->corners;
    const int before = mesh.version();
    mesh.take(std::move(built));
    EXPECT_EQ(mesh.path({10, 0, 5}, {40, 0, 5})->corners, way);
    EXPECT_EQ(mesh.update(meadows()), 0);
    EXPECT_NE(mesh.version(), before);
}

}  // namespace
