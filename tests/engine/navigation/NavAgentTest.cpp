#include "navigation/NavAgent.h"

#include <gtest/gtest.h>

namespace {

class NavAgentTest : public testing::Test {
protected:
    NavAgentTest() { mesh.update(floor({0, 0}, {40, 40})); }

    static std::vector<NavTriangle> floor(glm::vec2 from, glm::vec2 to, float slope = 0) {
        const auto corner = [slope](float x, float z) { return glm::vec3(x, x * slope, z); };
        const glm::vec3 a = corner(from.x, from.y), b = corner(from.x, to.y), c = corner(to.x, to.y),
                        d = corner(to.x, from.y);
        return {{a, b, c}, {a, c, d}};
    }
    // Lets the agent go on until it has arrived. Returns how long that took.
    Seconds walk(NavAgent& agent, Seconds most = 60) {
        Seconds taken = 0;
        for (; !agent.arrived() && taken < most; taken += frame) agents.update(frame);
        return taken;
    }
    static constexpr Seconds frame = 1.0 / 30;
    NavMesh mesh;
    NavAgents agents{mesh};
};

TEST_F(NavAgentTest, WalksAtItsSpeedAndStopsWhereItShould) {
    for (const float slope : {0.f, 0.4f})
        for (const float stopping : {0.f, 1.f}) {
            mesh.update(floor({0, 0}, {40, 40}, slope));
            NavAgent agent(agents);
            agent.speed = 2;
            agent.stoppingDistance = stopping;
            agent.enable({5, 5 * slope, 20});
            ASSERT_TRUE(agent.setDestination({25, 25 * slope, 20}));
            EXPECT_NEAR(walk(agent), (20 - stopping) / 2, 0.2);
            const float rest = glm::distance(agent.position(), agent.destination());
            EXPECT_LE(rest, stopping + 0.01f) << slope;
            EXPECT_GE(rest, stopping - 0.05f);
            EXPECT_NEAR(agent.yaw(), 90, 1);
            agents.update(frame);
            EXPECT_EQ(agent.velocity(), glm::vec3(0));
        }
}

TEST_F(NavAgentTest, EnablingBindsAtOnceAndDisablingFrees) {
    NavAgent agent(agents);
    EXPECT_FALSE(agent.onMesh());
    EXPECT_FALSE(agent.setDestination({5, 0, 5}));
    agent.enable({10, 0.2f, 10});
    EXPECT_TRUE(agent.onMesh());
    agent.disable();
    EXPECT_FALSE(agent.onMesh());
    agent.enable({-20, 0, 10});
    EXPECT_FALSE(agent.onMesh());
    EXPECT_TRUE(agent.warp({10, 0, 10}));
}

TEST_F(NavAgentTest, AnAgentMayComeBeforeTheMeshAndSurvivesItsRebuilding) {
    NavMesh later;
    NavAgents early(later);
    NavAgent agent(early);
    agent.enable({5, 0, 5});
    EXPECT_FALSE(agent.onMesh());
    later.update(floor({0, 0}, {40, 40}));
    EXPECT_TRUE(agent.onMesh());
    ASSERT_TRUE(agent.setDestination({35, 0, 5}));
    for (int i = 0; i < 60; ++i) early.update(frame);
    auto ground = floor({0, 0}, {40, 10});
    later.update(ground);
    for (int i = 0; i < 400 && !agent.arrived(); ++i) early.update(frame);
    EXPECT_TRUE(agent.arrived());
    EXPECT_NEAR(agent.position().x, 35, 0.01f);
}

TEST_F(NavAgentTest, StandsStillWhileStoppedOrWhenItDoesNotDriveTheObject) {
    NavAgent agent(agents);
    agent.enable({5, 0, 5});
    agent.setDestination({30, 0, 5});
    agent.setStopped(true);
    agents.update(1);
    EXPECT_FLOAT_EQ(agent.position().x, 5);
    agent.setStopped(false);
    agent.drivesPosition = false;
    agents.update(1);
    EXPECT_FLOAT_EQ(agent.position().x, 5);
    agent.drivesPosition = true;
    agents.update(1);
    EXPECT_NEAR(agent.position().x, 5 + agent.speed, 0.01f);
}

TEST_F(NavAgentTest, ArrivesAsNearAsItCanGet) {
    NavMesh islands;
    NavAgents there(islands);
    auto ground = floor({0, 0}, {10, 10});
    for (const NavTriangle& other : floor({15, 0}, {25, 10})) ground.push_back(other);
    islands.update(ground);
    NavAgent agent(there);
    agent.enable({2, 0, 5});
    ASSERT_TRUE(agent.setDestination({20, 0, 5}));
    for (int i = 0; i < 400 && !agent.arrived(); ++i) there.update(frame);
    EXPECT_TRUE(agent.arrived());
    EXPECT_NEAR(agent.position().x, 9.5, 0.3f);
}

// The agent with the lower number goes straight on, the other makes way; neither walks through the other.
TEST_F(NavAgentTest, TheMoreImportantIsWalkedAround) {
    NavAgent first(agents), second(agents);
    first.avoidancePriority = 40;
    first.enable({5, 0, 20});
    second.enable({35, 0, 20});
    first.setDestination({35, 0, 20});
    second.setDestination({5, 0, 20});
    float nearest = 100, strayed = 0, madeWay = 0;
    for (int i = 0; i < 900 && !(first.arrived() && second.arrived()); ++i) {
        agents.update(frame);
        nearest = std::min(nearest, glm::distance(first.position(), second.position()));
        strayed = std::max(strayed, std::abs(first.position().z - 20));
        madeWay = std::max(madeWay, std::abs(second.position().z - 20));
    }
    EXPECT_TRUE(first.arrived() && second.arrived());
    EXPECT_GT(nearest, first.radius + second.radius - 0.1f);
    EXPECT_LT(strayed, 0.01f);
    EXPECT_GT(madeWay, 0.4f);
}

TEST_F(NavAgentTest, NobodyHeedsTheGone) {
    auto gone = std::make_unique<NavAgent>(agents);
    gone->enable({20, 0, 20});
    NavAgent agent(agents);
    agent.enable({5, 0, 20});
    agent.setDestination({35, 0, 20});
    gone.reset();
    walk(agent);
    EXPECT_TRUE(agent.arrived());
    auto otherMesh = std::make_unique<NavMesh>();
    NavAgents others(*otherMesh);
    NavAgent left(others);
    otherMesh.reset();
    left.enable({0, 0, 0});
    others.update(1);
    EXPECT_FALSE(left.onMesh());
}

}  // namespace
