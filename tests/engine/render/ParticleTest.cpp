/*
 * Plays particle effects in small drawn worlds and checks what comes out: how many particles live,
 * where their bounds lie, which colour is seen at a spot and what a draw costs. Most tests get
 * their effect from emitter, which copies a described effect into the scene, while the canvas test
 * builds its own. Each world has its own LooseRandom, shared through its scene, so a test that
 * must repeat itself seeds it before the effect exists.
 */
#include "engine/render/Drawn.h"
#include "render/ParticleSystem.h"
#include "ui/Canvas.h"

#include <gtest/gtest.h>

namespace {

// The effect is described on an object outside the scene and copied in, so its settings must
// survive the copy. The reference returned belongs to the copy and stays good as long as that copy
// lives.
ParticleSystem& emitter(Drawn& world, ParticleSettings settings) {
    SceneObject effect("Sparks");
    effect.add<ParticleSystem>().setSettings(std::move(settings));
    return *world.scene.instantiate(effect).get<ParticleSystem>();
}

TEST(Particles, OfACopiedEffectStartByThemselvesAndEnd) {
    Drawn world;
    ParticleSystem& sparks =
        emitter(world, {.duration = 1, .rate = 8, .bursts = {{.at = 0.5f, .count = 7}}, .life = 0.45f});
    std::vector<std::size_t> counts;
    for (int i = 0; i < 12; ++i) {
        world.frame(0.125);
        counts.push_back(sparks.count());
    }
    // At 8 a second, each frame of 0.125 s adds one particle, and a life of 0.45 s keeps it for
    // four counts. The burst at 0.5 shows from the fifth count: 4 + 7 = 11. Emission ends after 1
    // s, and the rest runs out as 3, 2, 1, 0.
    EXPECT_EQ(counts, (std::vector<std::size_t>{1, 2, 3, 4, 11, 11, 11, 11, 3, 2, 1, 0}));
    EXPECT_FALSE(sparks.playing());
}

TEST(Particles, StopAndPlayReachAllBelowAnObjectAndSwitchingOnRestarts) {
    Drawn world;
    ParticleSystem& sparks = emitter(world, {.loops = true, .rate = 100, .life = 0.25f});
    SceneObject& holder = world.scene.create("Holder");
    sparks.object().setParent(&holder);
    world.frame(0.1);
    stopParticles(holder);
    const std::size_t before = sparks.count();
    EXPECT_GT(before, 0u);
    world.frame(0.1);
    EXPECT_EQ(sparks.count(), before) << "what flies goes on";
    // This makes 0.4 s in all. The youngest particle was born by 0.1 s, so each is now older than
    // its life of 0.25 s; at the check before, none was older than 0.2 s.
    world.frame(0.2);
    EXPECT_EQ(sparks.count(), 0u);
    holder.setActive(false);
    holder.setActive(true);
    world.frame(0.1);
    EXPECT_GT(sparks.count(), 0u);
}

TEST(Particles, RepeatThemselvesInASeededWorldAndStayBehindWhereAsked) {
    const auto film = [](bool inWorld) {
        Drawn world;
        world.scene.shared<LooseRandom>().seed(7);
        ParticleSystem& sparks = emitter(world, {.bursts = {{.count = 20}},
                                                    .shape = {.round = true, .size = {1, 1, 0}},
                                                    .life = Range(1, 2),
                                                    .speed = Range(0, 1),
                                                    .inWorld = inWorld});
        world.frame(0.1);
        sparks.object().setPosition({5, 0, 0});
        world.frame(0.1);
        return sparks.bounds();
    };
    const Bounds once = film(true), again = film(true), along = film(false);
    EXPECT_EQ(once.min, again.min);
    EXPECT_EQ(once.max, again.max);
    // The object jumped to x = 5 between the two frames. Particles left in the world stay near the
    // origin, and those tied to the object are carried along with it.
    EXPECT_LT(once.max.x, 2);
    EXPECT_GT(along.min.x, 3);
}

TEST(Particles, BelowACanvasAreShownWhereItIs) {
    Drawn world;
    SceneObject& screen = world.scene.create("Popup");
    screen.add<Canvas>();  // on top of everything: its units are points of the screen
    SceneObject& star = screen.scene()->create("Star", &screen);
    star.makeRectangle();
    auto& sparks = star.add<ParticleSystem>();
    sparks.setSettings({.bursts = {{.count = 50}}, .speed = 0, .size = 400, .colours = {{1, 0, 0, 1}}});
    EXPECT_EQ(world.colourAt({0, 0}), "#ff0000");
    EXPECT_EQ(world.colourAt({5, 0}), "#000000");
    world.square({0, 1, 0, 1}, {0, 0, -15});
    EXPECT_EQ(world.colourAt({0, 0}), "#ff0000") << "no camera's picture covers it";
}

TEST(Particles, AreAsHighAsTheirPictureAndPointWhereTheyFly) {
    for (const Pointing pointed : {Pointing::no, Pointing::start, Pointing::always}) {
        Drawn world;
        // Six times as high as wide. With a size of 1 it reaches from -3 to 3 in height but only
        // from -0.5 to 0.5 in width, so (0, 2) is covered and (2, 0) is not; a quarter turn swaps
        // the two.
        const auto tall =
            std::make_shared<Sprite>(Drawn::plain(8)->texture(), TextureArea(), glm::vec2(10, 60));
        emitter(world, {.sprite = tall,
                           .bursts = {{.count = 1}},
                           .shape = {.direction = 90, .spread = 0},
                           .speed = 0.01f,
                           .size = 1,
                           .pointed = pointed});
        const bool turned = pointed != Pointing::no;
        EXPECT_EQ(world.colourAt({0, 2}), turned ? "#000000" : "#ffffff");
        EXPECT_EQ(world.colourAt({2, 0}), turned ? "#ffffff" : "#000000");
    }
}

TEST(Particles, OfAnEvenBurstLeaveNoGap) {
    Drawn world;
    world.scene.shared<LooseRandom>().seed(3);
    emitter(world, {.bursts = {{.count = 4}},
                       .shape = {.round = true, .size = {6, 6, 0}, .direction = 45},
                       .even = true,
                       .speed = 0,
                       .size = 2});
    // The ring is 6 across, so its radius is 3, and four even steps of 90 degrees put one particle
    // on each side.
    for (const glm::vec2 side : {glm::vec2(3, 0), glm::vec2(0, 3), glm::vec2(-3, 0), glm::vec2(0, -3)})
        EXPECT_EQ(world.colourAt(side), "#ffffff") << side.x << ' ' << side.y;
    EXPECT_EQ(world.colourAt({0, 0}), "#000000");
}

TEST(Particles, AreDrawnInOneCall) {
    Drawn world;
    emitter(world, {.sprite = Drawn::plain(8), .bursts = {{.count = 100}}, .colours = {{1, 0, 0, 1}}});
    world.frame(0.1);
    EXPECT_EQ(world.draw().calls, 1);
    // Two triangles for each of the 100 particles.
    EXPECT_EQ(world.draw().triangles, 200);
}

}  // namespace
