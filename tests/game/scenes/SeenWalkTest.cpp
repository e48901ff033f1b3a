#include "game/scenes/SceneStage.h"

#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "meta/RopeRaft.h"
#include "scene/Scene.h"
#include "scenes/ScenePicture.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

// Whoever watches a scene must see nobody vanish, appear or leap through the picture.

namespace {

constexpr Seconds frame = 0.05;
constexpr float aStep = 0.8f;  // the longest way of somebody in a hurry within a frame

// A line of a scene: the camera flies to a thing, or stays, and Derov goes somewhere.
std::string walk(std::string_view seen, const glm::vec3& to, std::string_view flyTo = "") {
    const std::string camera =
        flyTo.empty() ? ""
                      : fmt::format(R"("CameraConfigs": [{{"MetagameItemId": "{}", "Speed": 1.2}}],)", flyTo);
    return fmt::format(R"({{{} "TimerDelayConfigs": [1.5], "CharacterAnimationConfig": [
        {{"Position": [{{"x": 14, "y": 1, "z": 1}}, {{"x": {}, "y": {}, "z": {}}}], "Rotation": [0, 180],
          "Active": [false, true], "CharacterName": "Derov", "AnimationToPlay": "Walk", "Seen": "{}"}}]}})",
        camera, to.x, to.y, to.z, seen);
}

constexpr glm::vec3 atTheHut{11.5f, 0, 1.5f}, besideIt{16, 0, -2}, farAway{33, 0, -15};

class SeenWalkTest : public testing::Test, protected SceneStage {
protected:
    explicit SeenWalkTest(const ScreenSettings& screen = {.width = 320, .height = 180})
        : SceneStage({.screen = screen, .wholeIsland = true}) {}

    [[nodiscard]] SceneObject* person(const std::string& name) {
        MetaCharacterController* found = island().people().GetCharacter(name);
        return found ? &found->object() : nullptr;
    }
    void stand(const std::string& name, const glm::vec3& place) {
        island().people().GetOrCreateCharacter(name)->WarpAgent(place);
    }

    void lookAt(const glm::vec3& place) { island().camera()->JumpToTarget(place); }
    [[nodiscard]] glm::vec3 seenEnd() { return person("Derov")->position(); }

    // What was seen of Derov while a scene played.
    struct Seen {
        float farthest = 0;   // longest way within a frame, while in the picture
        float lowest = 1000;  // lowest height while in the picture
        float smallest = 1;   // smallest size while in the picture
        bool appeared = false, vanished = false;
        Seconds time = 0;
        std::vector<glm::vec3> way;
    };
    // Each frame, `somebody` may press something.
    Seen watch(
        std::string_view scene, const std::function<void(CinemaPlayer&, Seconds)>& somebody = nullptr) {
        CinemaPlayer& player = play(readRecord<SingleStepContentData>(scene, "a scene"));
        const auto place = [this] {
            const SceneObject* derov = person("Derov");
            return derov ? std::optional(derov->position()) : std::nullopt;
        };
        Seen seen;
        for (std::optional before = place(); !over() && seen.time < 10; seen.time += frame) {
            if (somebody) somebody(player, seen.time);
            wait(frame);
            if (over()) break;
            const std::optional now = place();
            const bool wasHere = before && isWellInside(*player.picture(), *before) && !player.isDark();
            const bool isHere = now && isWellInside(*player.picture(), *now) && !player.isDark();
            seen.vanished |= wasHere && !now;
            seen.appeared |= isHere && !before;
            if (now) seen.way.push_back(*now);
            if (isHere) seen.lowest = std::min(seen.lowest, now->y);
            if (isHere) seen.smallest = std::min(seen.smallest, person("Derov")->localScale().y);
            if (now && before && (wasHere || isHere))
                seen.farthest = std::max(seen.farthest, glm::distance(*before, *now));
            before = now;
        }
        return seen;
    }
    // Derov comes to the hut from another place. She must be there before the camera, and nobody must see
    // her jump.
    void expectThereFirst(const glm::vec3& from, const glm::vec3& place, float nearly) {
        lookAt(farAway);
        stand("Derov", from);
        const Seen seen = watch(walk("Standing", place, "Hut"));
        EXPECT_LT(seen.farthest, aStep);
        EXPECT_LT(glm::distance(seenEnd(), place), nearly);
        EXPECT_LT(seen.time, 2);
    }
    // Whether the picture also shows a step to each side of this place. People who come in are first seen at
    // the picture's edge.
    static bool isWellInside(const ScenePicture& picture, const glm::vec3& place) {
        const glm::vec3 steps[] = {{1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {-1, 0, -1}};
        return std::ranges::all_of(steps, [&](const glm::vec3& step) { return picture.shows(place + step); });
    }
};

class OnALongPhone : public SeenWalkTest {
protected:
    OnALongPhone() : SeenWalkTest({.width = 390, .height = 180}) {}
};

TEST_F(SeenWalkTest, WhoIsInThePictureSetsOutFromWhereHeIs) {
    lookAt(atTheHut);
    stand("Derov", besideIt);
    for (const char* way : {"Coming", "Standing"}) {
        const Seen seen = watch(walk(way, way == std::string("Coming") ? atTheHut : besideIt));
        EXPECT_GT(seen.farthest, 0) << way;
        EXPECT_LT(seen.farthest, aStep) << way;
        EXPECT_LT(seen.time, 3) << way;
    }
    EXPECT_LT(glm::distance(seenEnd(), besideIt), 0.5f);
    EXPECT_NEAR(std::remainder(person("Derov")->angles().y - 180, 360.f), 0, 0.1f) << "looks where he should";
}

TEST_F(SeenWalkTest, WhoIsElsewhereComesInAtThePicturesEdge) {
    lookAt(atTheHut);
    stand("Derov", farAway);
    const Seen seen = watch(walk("Coming", atTheHut));
    EXPECT_FALSE(seen.appeared);
    EXPECT_LT(seen.farthest, aStep);
    EXPECT_LT(glm::distance(seenEnd(), atTheHut), 0.3f);
    EXPECT_LT(seen.time, 3.5);
}

TEST_F(SeenWalkTest, WhoIsGoingToSwimLeapsIntoTheWater) {
    constexpr glm::vec3 besideHer{12.5f, 0, 0.5f};
    std::string leap = walk("Coming", besideHer);
    leap.replace(leap.find("Walk"), 4, "Swim");
    const auto highest = [&](const std::string& scene) {
        lookAt(atTheHut);
        stand("Derov", atTheHut);
        return std::ranges::max(watch(scene).way, {}, &glm::vec3::y).y;
    };
    EXPECT_LT(highest(walk("Coming", besideHer)), 0.2f);
    EXPECT_GT(highest(leap), 0.4f);
}

TEST_F(SeenWalkTest, WhoGoesOntoSomethingHigherIsSeenGoingUp) {
    constexpr glm::vec3 beforeThePool{-1, 0, -20}, inIt{-0.9f, 3.3f, -17.7f};
    lookAt(beforeThePool);
    stand("Derov", beforeThePool);
    EXPECT_LT(watch(walk("Coming", inIt)).farthest, aStep);
    EXPECT_GT(seenEnd().y, 3);
}

TEST_F(SeenWalkTest, WhoGoesToASeatOnTheOtherSideWalksInFrontOfTheTable) {
    constexpr glm::vec3 rightOfTheTable{0.9f, 0, -15.1f}, onItsLeft{-4.6f, 3.13f, -16.8f};
    lookAt(rightOfTheTable);
    stand("Derov", rightOfTheTable);
    const Seen seen = watch(walk("Coming", onItsLeft));
    const glm::vec3 up = island().camera()->object().rotation() * glm::vec3(0, 1, 0);
    float highest = 0, lowest = 0;
    for (const glm::vec3& place : seen.way) {
        highest = std::max(highest, glm::dot(place - seenEnd(), up));
        lowest = std::min(lowest, glm::dot(place - seenEnd(), up));
    }
    EXPECT_LT(highest, 1);
    EXPECT_GT(lowest, -1);
    EXPECT_GT(seenEnd().y, 3);
}

TEST_F(SeenWalkTest, WhoComesOntoACliffTakesTheStairs) {
    constexpr glm::vec3 belowTheCliff{-15, 0, 3}, lowestStep{-16.1f, 0, 5}, onTop{-17, 6.5f, 0};
    game().whiteboard.SetKeyValue("LookoutBar_State", 1);  // opens the way onto the cliff
    lookAt(belowTheCliff);
    stand("Derov", farAway);
    const Seen seen = watch(walk("Coming", onTop));
    EXPECT_TRUE(std::ranges::any_of(
        seen.way, [&](const glm::vec3& place) { return glm::distance(place, lowestStep) < 1.5f; }));
    EXPECT_LT(seen.farthest, aStep);
    EXPECT_GT(seenEnd().y, 6);
}

TEST_F(SeenWalkTest, WhoFliesThereDoesSoStraightThroughTheAir) {
    constexpr glm::vec3 belowTheCliff{-15, 0, 3}, onTop{-17, 6.5f, 0};
    game().whiteboard.SetKeyValue("LookoutBar_State", 1);
    lookAt(belowTheCliff);
    stand("Derov", belowTheCliff);
    std::string scene = walk("Coming", onTop);
    scene.replace(scene.find("Walk"), 4, "Fly");
    const Seen seen = watch(scene);
    const auto aside = [&](const glm::vec3& place) {
        const glm::vec2 way(onTop.x - belowTheCliff.x, onTop.z - belowTheCliff.z),
            from(place.x - belowTheCliff.x, place.z - belowTheCliff.z);
        return std::abs(way.x * from.y - way.y * from.x) / glm::length(way);
    };
    for (const glm::vec3& place : seen.way) EXPECT_LT(aside(place), 0.3f);
    EXPECT_LT(seen.farthest, aStep);
    EXPECT_GT(seenEnd().y, 6);
}

// Otherwise the noise of his landing would come while he still hangs in the air.
TEST_F(SeenWalkTest, WhoFliesHasLandedWhenTheSceneGoesOn) {
    lookAt(atTheHut);
    stand("Derov", atTheHut);
    std::string scene = walk("Coming", besideIt);
    scene.replace(scene.find("Walk"), 4, "Fly");
    scene.replace(scene.find("1.5"), 3, "0");
    const auto hips = [this] { return person("Derov")->findBelow("Hips")->position().y - seenEnd().y; };
    const float standing = hips();
    float highest = 0;
    watch(scene, [&](CinemaPlayer&, Seconds) { highest = std::max(highest, hips()); });
    EXPECT_GT(highest, standing + 1);
    EXPECT_NEAR(hips(), standing, 0.2f);
}

TEST_F(SeenWalkTest, ALoudWordMovesAsideWhereItWouldHideAFace) {
    constexpr glm::vec3 behindTheWord{1.35f, 0, 1.35f};  // from the middle of the picture
    const auto asideWith = [&](const glm::vec3& derov) {
        lookAt(atTheHut);
        stand("Derov", atTheHut + derov);
        wait(0.1);
        CinemaPlayer& player = play(readRecord<SingleStepContentData>(
            R"({"VisualSoundEffectsConfigs": [{"Name": "CRASH!"}]})", "a scene"));
        wait(0.1);
        const SceneObject* word = player.object().findBelow("Pop");
        return word ? std::abs(word->anchoredPosition().x) : -1;
    };
    EXPECT_EQ(asideWith(-behindTheWord), 0);
    EXPECT_GT(asideWith(behindTheWord), 100);
}

TEST_F(SeenWalkTest, WhoStandsSomewhereIsThereBeforeTheCamera) { expectThereFirst(farAway, atTheHut, 0.3f); }

// Nobody can go round unseen, since some part of the way is always in the picture.
TEST_F(OnALongPhone, WhoWouldHaveToRunRoundTheHouseIsThereBeforeTheCamera) {
    constexpr glm::vec3 onTheBar{27, 0, -11}, atTheDoor{13.8f, 0, -0.9f};
    expectThereFirst(onTheBar, atTheDoor, 1);
}

// All ground around the well is in the picture at first.
TEST_F(SeenWalkTest, WhoFindsNoWayIntoThePictureWaitsUntilTheCameraHasMovedOn) {
    const glm::vec3 well = island().GetMetagameItem("Well")->object().position(), aside(2.5f, 0, -2.5f);
    lookAt(well + aside);
    stand("Derov", farAway);
    const Seen seen = watch(walk("Standing", well + glm::vec3(-1, 0, -1), "Well"));
    EXPECT_EQ(seen.smallest, 1);
    EXPECT_LT(seen.farthest, aStep);
    EXPECT_LT(seen.time, 3.5);
}

TEST_F(SeenWalkTest, WhoWaitsInsideSomethingComesToLightThere) {
    constexpr float fromTheOpening = 3;
    lookAt(atTheHut);
    stand("Derov", farAway);
    const Seen seen = watch(walk("Waiting", atTheHut));
    EXPECT_TRUE(std::ranges::all_of(seen.way, [&](const glm::vec3& place) {
        return glm::distance(place, farAway) < aStep || glm::distance(place, atTheHut) < fromTheOpening;
    }));
    EXPECT_LT(glm::distance(seenEnd(), atTheHut), 0.3f);
}

TEST_F(SeenWalkTest, BehindADarkScreenEverybodyIsWhereHeIsNext) {
    lookAt(atTheHut);
    stand("Derov", besideIt);
    std::string scene = walk("Standing", atTheHut);
    scene.insert(1, R"("LocalizedBlackScreenTextConfigs": ["Later"], )");
    const Seen seen = watch(scene);
    EXPECT_EQ(seen.farthest, 0);
    EXPECT_LT(glm::distance(seenEnd(), atTheHut), 0.3f);
}

TEST_F(SeenWalkTest, WhoLeavesGoesOutOfThePictureFirst) {
    lookAt(atTheHut);
    stand("Derov", atTheHut);
    const Seen seen = watch(R"({"CharacterAnimationConfig": [
        {"Active": [false, false], "CharacterName": "Derov", "AnimationToPlay": "Walk", "Seen": "Leaving"}],
        "CharacterDestroyConfigs": ["Derov"], "Connections": [{"TypeIndexOut": 8, "TypeIndexIn": 10}]})");
    EXPECT_FALSE(seen.vanished);
    EXPECT_LT(seen.farthest, aStep);
    EXPECT_FALSE(person("Derov"));
}

TEST_F(SeenWalkTest, WhoCrossesAtTheRopeFerryStandsOnItsRaft) {
    game().whiteboard.SetKeyValue("RopeFerry_State", 1);
    wait(0.1);
    const RopeRaft* const raft = engine.scene.get<RopeRaft>();
    ASSERT_TRUE(raft);
    const float water = glm::distance(raft->here(), raft->there());
    const glm::vec3 over = (raft->there() - raft->here()) / water;
    lookAt(raft->here());
    stand("Derov", raft->there() + over * 2.2f);
    int crossing = 0;
    float farthest = 0;
    watch(walk("Coming", raft->here() - over * 1.4f), [&](CinemaPlayer&, Seconds) {
        const float part = glm::dot(seenEnd() - raft->here(), over);
        if (part < 0 || part > water) return;
        ++crossing;
        farthest = std::max(farthest, glm::distance(seenEnd(), raft->object().position()));
    });
    EXPECT_GT(crossing, 5);
    EXPECT_LT(farthest, 1);
}

TEST_F(SeenWalkTest, WhoHasSwumHopsOntoWhatHeGetsOutOn) {
    lookAt(atTheHut);
    stand("Derov", atTheHut);
    island().people().GetCharacter("Derov")->SetAnimation("Swim", 0, 1, 0);
    const Seen seen = watch(walk("Coming", atTheHut + glm::vec3(1.5f, 0, 0)));
    EXPECT_GT(std::ranges::max(seen.way, {}, &glm::vec3::y).y, 0.4f);
    EXPECT_FALSE(person("Derov")->getBelow<WaterRing>());
}

// A scene that is skipped still asks for looks, and goes on after each. It always gets dark before Derov is
// somewhere else.
TEST_F(SeenWalkTest, WhoIsSkippedDoesNotJumpAlsoAfterAQuestion) {
    lookAt(atTheHut);
    stand("Derov", besideIt);
    const auto goes = [](const glm::vec3& to) {
        return fmt::format(R"({{"Position": [{{}}, {{"x": {}, "z": {}}}], "Active": [false, true],
            "CharacterName": "Derov", "AnimationToPlay": "Walk"}})",
            to.x, to.z);
    };
    constexpr std::string_view asks = R"({"MetagameItemId": "Hut", "TargetState": 1})";
    const std::string scene =
        fmt::format(R"({{"TimerDelayConfigs": [100], "CharacterAnimationConfig": [{}, {}],
            "SkinSelectionConfigs": [{}, {}], "Connections": [
            {{"TypeIndexOut": 1, "TypeIndexIn": 8}}, {{"TypeIndexOut": 8, "TypeIndexIn": 7}},
            {{"TypeIndexOut": 7, "TypeIndexIn": 8, "IndexIn": 1}},
            {{"TypeIndexOut": 8, "IndexOut": 1, "TypeIndexIn": 7, "IndexIn": 1}}]}})",
            goes(atTheHut), goes(besideIt), asks, asks);
    std::vector<glm::vec3> asked;
    const Seen seen = watch(scene, [&](CinemaPlayer& player, Seconds time) {
        if (time > 0.5) player.OnSuperSkip();
        if (!driver.pressable("ButtonV")) return;
        asked.push_back(seenEnd());
        driver.press("Toggle2");
        driver.press("ButtonV");
    });
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_LT(glm::distance(asked[0], atTheHut), 0.5f);
    EXPECT_LT(glm::distance(asked[1], besideIt), 0.5f);
    EXPECT_LT(seen.farthest, aStep);
}

}  // namespace
