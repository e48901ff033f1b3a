/*
 * Drives the island screen with simulated input and time, then checks where the camera, people and
 * props end up. Most tests share a fixture that starts a stage with the whole island. They write
 * to the whiteboard or send touches, let the driver run some frames, and compare positions, clips
 * or popups. Where a test checks straight after a write with no wait between, the change has to
 * happen inside that call. Progress is carried across a restart by saving the whiteboard,
 * reloading the game and looking the objects up again.
 */
#include "GameStage.h"
#include "player/ids/ShopIds.h"
#include "render/Visuals.h"
#include "support/ExpectLog.h"
#include "support/Flick.h"

#include "content/CanvasSetup.h"
#include "meta/IslandNavigation.h"
#include "meta/IslandWidgets.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "meta/Positioning.h"
#include "popups/MovingCameraBlocker.h"
#include "render/Camera.h"
#include "render/SpriteRenderer.h"
#include "ui/Presses.h"

#include <gtest/gtest.h>

namespace {

using enum WhiteboardPredefinedId;

// One stage per test, with shortcuts to the person most tests move, to distances over the ground
// and to a restart. GoogleTest builds a new fixture for each test, so whiteboard writes and moved
// objects do not leak into the next one.
class Island : public testing::Test, protected GameStage {
protected:
    Island() : GameStage({.screen = {.width = 960, .height = 540}, .wholeIsland = true}) {
        island().DisableIdleAnimation();  // people do only what a test tells them
    }
    // Looked up at each call instead of kept, so a test can go on using it after reload(). It
    // dereferences the result, so Derov must exist: the test that destroys her asks GetCharacter
    // directly.
    MetaCharacterController& derov() { return *island().people().GetCharacter("Derov"); }
    // Distance over the ground, leaving out height, so a camera high above a point can be compared
    // with that point.
    static float flat(const glm::vec3& a, const glm::vec3& b) {
        return glm::distance(glm::vec2(a.x, a.z), glm::vec2(b.x, b.z));
    }
    // The look is read from the name of the last child, and an item without children gives an
    // empty string.
    std::string lookOf(const std::string& item) {
        const auto& shown = island().GetMetagameItem(item)->object().children();
        return shown.empty() ? "" : shown.back()->name();
    }
    // Restarts the game and goes through the first screen back to the island. Callers run
    // SaveWhiteboardData first, so that what they wrote is there to be read again. References to
    // scene objects from before should be fetched anew afterwards.
    void reload() {
        game().ReloadGame();
        driver.wait(0.1);
        driver.waitFor("the first screen", [&] { return shown("CanvasSplashScreen(Clone)"); });
        driver.wait(0.1);
        driver.press("ButtonPlay");
        driver.wait(0.1);
    }
};

TEST(CameraLimits, TheNearestDiscHoldsAndItsSecondOneToo) {
    const auto around = std::make_shared<const CircleCameraLimit>(
        CircleCameraLimit{.center = {0, 0, 0}, .radius = 12, .soft = 1});
    CameraHandler camera;
    // The second limit belongs to the first disc alone. The disc at 50 sets no soft margin, and
    // the last case shows that it then gives way by nothing.
    camera.initCameraLimits({{.center = {10, 0, 0}, .radius = 10, .soft = 3, .secondLimit = around},
        {.center = {50, 0, 0}, .radius = 5}});
    // With x alone: -5 lies 15 from the centre at 10, so it is pulled to 10 - 10 = 0, or with the
    // soft margin to 10 - 13 = -3. 16 is inside the first disc but outside its second limit, so it
    // stops at 12, or softly at 13. 40 is 20 from the first disc's edge and 5 from the other's, so
    // the other one holds it at 45. The last wish also loses its height of 7.
    struct {
        glm::vec3 wish;
        bool soft;
        glm::vec3 allowed;
    } const cases[] = {
        {{5, 0, 0}, false, {5, 0, 0}},
        {{-5, 0, 0}, false, {0, 0, 0}},
        {{-5, 0, 0}, true, {-3, 0, 0}},
        {{16, 0, 0}, false, {12, 0, 0}},
        {{16, 0, 0}, true, {13, 0, 0}},
        {{40, 0, 0}, false, {45, 0, 0}},
        {{50, 7, 20}, true, {50, 0, 5}},
    };
    for (const auto& one : cases) {
        const glm::vec3 allowed = camera.checkCameraLimit(one.soft, one.wish);
        EXPECT_LT(glm::distance(allowed, one.allowed), 0.001f) << one.wish.x << ", " << one.wish.z;
    }
}

// A coconut is passed from one person to another, and a telescope appears only when it is needed. People put
// these things away before they do something else.
TEST_F(Island, PeopleHoldWhatTheyNeed) {
    // Searches everything below Derov and names the direct parent of the prop, which is the hand
    // that holds it. "nobody" means the prop is no longer anywhere below her.
    const auto holder = [&](std::string_view prop) -> std::string {
        const SceneObject* held = derov().object().findBelow(prop);
        return held ? held->parent()->name() : "nobody";
    };
    // Valid only while the telescope exists, because the result of the search is dereferenced
    // unchecked.
    const auto opacity = [&] {
        return derov().object().findBelow("Telescope(Clone)")->get<SpriteRenderer>()->colour().a;
    };
    derov().Play();
    derov().SetAnimation("Toss", 0, 1, 0);
    EXPECT_EQ(holder("Coconut(Clone)"), "NearHand");
    driver.wait(0.5);
    EXPECT_EQ(holder("Coconut(Clone)"), "FarHand");
    // 1.2 seconds after the toss began the coconut is back in the first hand, so the exchange goes
    // both ways.
    driver.wait(0.7);
    EXPECT_EQ(holder("Coconut(Clone)"), "NearHand");

    // The new clip takes the coconut away at once, while the telescope fades in: about half
    // visible after 0.12 seconds, fully after 1.12, and gone by 5.02.
    derov().SetAnimation("Watch", 1, 1, 0);
    driver.wait(0.12);
    EXPECT_EQ(holder("Coconut(Clone)"), "nobody");
    EXPECT_NEAR(opacity(), 0.5f, 0.2f);
    driver.wait(1);
    EXPECT_EQ(opacity(), 1);
    driver.wait(3.9);
    EXPECT_EQ(holder("Telescope(Clone)"), "nobody");
}

TEST_F(Island, AShadowFadesTheHigherSomethingRises) {
    SceneObject& point = engine.scene.create("Point", &derov().object());
    SceneObject& below = engine.scene.create("Shadow", &derov().object());
    auto& picture = below.add<SpriteRenderer>();
    below.add<PropShadow>().orientPointTransform = point;
    const glm::vec3 feet = derov().object().position();
    // The three pairs fit an opacity of 1 - height that stops at zero: 0.75 up leaves 0.25, and 2
    // up leaves 0 instead of a negative value.
    for (const auto& [height, opacity] : {std::pair(0.f, 1.f), {0.75f, 0.25f}, {2.f, 0.f}}) {
        point.setPosition(feet + glm::vec3(0.5f, height, 0));
        driver.wait(0.05);
        EXPECT_NEAR(picture.colour().a, opacity, 0.01f);
        // The shadow follows the point sideways by 0.5 but stays at the height of the feet,
        // however high the point is.
        EXPECT_LT(glm::distance(below.position(), feet + glm::vec3(0.5f, 0, 0)), 0.01f);
    }
}

TEST_F(Island, AShadowIsToldWhereBothFeetAre) {
    // A value that was never written reads as all zeros. A written position has 1 as its fourth
    // component, so the two cannot be confused.
    const auto told = [](SceneObject& shadow, ValueName point) {
        const ShaderValue* value = shadow.get<SpriteRenderer>()->values().find(point);
        return value ? std::get<glm::vec4>(*value) : glm::vec4(0);
    };
    SceneObject& shadow = *derov().object().findBelow("FrontShadow");
    derov().SetStartPosition(derov().object().position(), 225);  // she turns towards the camera
    derov().Play();
    derov().SetAnimation("Walk", 0, 1, 0);
    // Samples at 0.15, 0.3 and 0.45 seconds catch the feet at different places in the stride.
    // Positions copied just once at the start would fail here.
    for (int i = 0; i < 3; ++i) {
        driver.wait(0.15);
        for (const auto& [point, foot] : {std::pair("_Point1_Pos", "NearFoot"), {"_Point2_Pos", "FarFoot"}})
            EXPECT_EQ(told(shadow, point), glm::vec4(derov().object().findBelow(foot)->position(), 1));
    }

    // Announced before the frame that causes it. With point1 set and point2 missing, the shadow
    // logs this message and does not write even the point it has.
    expectLog("Please assign transform to point1 and point2");
    SceneObject& lacking = engine.scene.create("Lacking");
    lacking.add<SpriteRenderer>();
    lacking.add<CharacterShadow_2Point>().point1 = derov().object();
    driver.wait(0.05);
    EXPECT_EQ(told(lacking, "_Point1_Pos"), glm::vec4(0));
}

TEST_F(Island, AnAnimalWaddlesWhileItGoesSomewhere) {
    const SceneObject& hen = island().Root()->getBelow<navmeshvelocitytowalk>()->object();
    const Animation& clips = *hen.get<Animation>();
    int waddled = 0, stood = 0;
    // Goes frame by frame, because the clip must fit the speed measured over that same frame.
    // Speeds above zero up to 0.35 count for neither clip, which leaves room for starting and
    // stopping.
    for (Seconds gone = 0; gone < 12; gone += Driver::frame) {
        const glm::vec3 before = hen.position();
        driver.wait(Driver::frame);
        const float speed = glm::distance(before, hen.position()) / static_cast<float>(Driver::frame);
        // One frame with the wrong clip takes away 1000, which sinks the total below its threshold
        // unless about a thousand good frames make up for it.
        if (speed > 0.35f) waddled += clips.playing("walk") ? 1 : -1000;
        if (speed == 0) stood += clips.playing("idle") ? 1 : -1000;
    }
    EXPECT_GT(waddled, 20);
    EXPECT_GT(stood, 200);
}

// Somebody who lays out the island moves things with the mouse while A is held, and turns them while Q is.
TEST_F(Island, ThingsAndPeopleArePlacedByHand) {
    SceneObject& prop = engine.scene.create("Prop", island().Root());
    prop.add<PropPositioning>();
    derov().object().add<CharacterPositioning>();
    const Camera& camera = *engine.scene.find(MAIN_CAMERA_NAME)->get<Camera>();
    // Snapped to the walkable ground, so that a person can be put there as well as a prop.
    const glm::vec3 place = MetaCharacterController::checkPositionOnNavigationMesh(
        island().Root()->get<IslandNavigation>()->mesh, derov().object().position() + glm::vec3(1, 0, 2));
    const glm::vec2 seen = camera.worldToScreen(place);
    engine.input.move(seen);
    driver.wait(0.05);
    EXPECT_GT(flat(prop.position(), place), 1) << "nothing moves by itself";
    // The key is held over a wait so that at least one frame sees it down together with the mouse
    // position.
    engine.input.pressKey(Key('a'));
    driver.wait(0.05);
    engine.input.releaseKey(Key('a'));
    EXPECT_LT(flat(prop.position(), place), 0.05f);
    EXPECT_LT(flat(derov().object().position(), place), 0.05f);

    engine.input.pressKey(Key('q'));
    driver.wait(0.05);
    // Moving 100 pixels to the left turns the prop by one radian, about 57.3 degrees, so each
    // pixel is worth 0.01 radian.
    engine.input.move(seen - glm::vec2(100, 0));
    driver.wait(0.05);
    engine.input.releaseKey(Key('q'));
    // With Q released the mouse goes back. The angle must stay as it was, and the prop must not
    // have been shifted by the turning.
    engine.input.move(seen);
    driver.wait(0.05);
    EXPECT_NEAR(prop.angles().y, glm::degrees(1.f), 0.01f);
    EXPECT_LT(flat(prop.position(), place), 0.05f);
}

TEST_F(Island, ADragBeyondTheEdgeSpringsBack) {
    const glm::vec3 middle(10, 0, 10);
    // The target is 190 from the middle, and the jump ends on the edge at 60, without using the
    // soft margin.
    island().camera()->JumpToTarget({10, 0, 200});
    EXPECT_NEAR(flat(island().camera()->GetCameraPosition(), middle), 60, 0.01f);
    // Three drags in a row push against the edge. The camera may give way by about 3 at most,
    // however often it is pulled, and then returns to 60.
    for (int i = 0; i < 3; ++i) driver.drag({600, 480}, {200, 60}, 0.1);
    EXPECT_GT(flat(island().camera()->GetCameraPosition(), middle), 60.5f);
    EXPECT_LE(flat(island().camera()->GetCameraPosition(), middle), 63.01f);
    driver.wait(3);
    EXPECT_NEAR(flat(island().camera()->GetCameraPosition(), middle), 60, 0.11f);

    const glm::vec3 before = island().camera()->GetCameraPosition();
    engine.scene.shared<MovingCameraBlocker>().Disable();  // an open popup does this
    driver.drag({200, 60}, {600, 480}, 0.1);
    // Compared exactly, since a blocked drag must not move the camera at all, not even by a
    // remainder of the spring.
    EXPECT_EQ(island().camera()->GetCameraPosition(), before);
    engine.scene.shared<MovingCameraBlocker>().Enable();
    driver.drag({200, 60}, {600, 480}, 0.1);
    EXPECT_GT(glm::distance(island().camera()->GetCameraPosition(), before), 1);
}

TEST_F(Island, TwoFingersZoomAndTheZoomSettles) {
    const CameraHandler& camera = *island().camera();
    engine.input.press({400, 270}, 1);
    engine.input.press({560, 270}, 2);
    driver.wait(0.05);
    // The fingers spread symmetrically about x = 480, from 160 pixels apart to 760, in steps of
    // 40.
    for (float apart = 80; apart < 400; apart += 20) {
        engine.input.move({480 - apart, 270}, 1);
        engine.input.move({480 + apart, 270}, 2);
        driver.wait(Driver::frame);
    }
    // While the fingers are down the view may go closer than it can stay: about 2.55 here, which
    // eases out to about 3.06 once both are lifted.
    EXPECT_NEAR(camera.orthographicSize(), 2.55f, 0.06f);
    engine.input.release(1);
    engine.input.release(2);
    driver.wait(2);
    EXPECT_NEAR(camera.orthographicSize(), 3.06f, 0.051f);
}

TEST_F(Island, AFlickThrowsTheGroundAsFarOnASlowMachine) {
    CameraHandler& camera = *island().camera();
    // Returns how far one flick carries the ground when frames last this long. The jump resets the
    // start, and the glide afterwards runs at the same frame length as the flick, so both parts
    // are measured on the slow machine.
    const auto goes = [&](Seconds length) {
        camera.JumpToTarget({10, 0, 10});
        driver.setFrame(length);
        flick(engine.input, {600, 300}, {450, 300}, length, [&] { driver.wait(length); });
        driver.wait(3);
        return flat(camera.GetCameraPosition(), {10, 0, 10});
    };
    const float usually = goes(1.0 / 30);
    // Thirty frames a second is the yardstick, and the others may differ from it by a third. At 5
    // frames a second a single frame lasts 0.2 seconds, so few samples of the finger are left to
    // judge its speed by.
    for (const double rate : {60, 10, 5})
        EXPECT_NEAR(goes(1 / rate), usually, usually / 3) << rate << " frames a second";
}

TEST_F(Island, OnlyAFingerThatIsLiftedInMidMoveThrowsTheGround) {
    const auto at = [&] { return island().camera()->GetCameraPosition(); };
    // Measures the movement after the finger is up, so the distance of the drag itself does not
    // count.
    const auto glidesFor = [&] {
        const glm::vec3 lifted = at();
        driver.wait(1.5);
        return flat(at(), lifted);
    };
    // Leaves the finger down, so each case decides how it is lifted. The first of the five moves
    // stays at the start, and the other four cover a quarter of the way each. No frame follows the
    // last move, hence the extra wait in callers that want it seen before the release.
    const auto pull = [&](glm::vec2 from, glm::vec2 to, int finger = 1) {
        engine.input.press(from, finger);
        for (int step = 0; step <= 4; ++step) {
            driver.wait(Driver::frame);
            engine.input.move(glm::mix(from, to, static_cast<float>(step) / 4), finger);
        }
    };
    pull({600, 300}, {300, 300});
    driver.wait(Driver::frame);
    engine.input.release(1);
    EXPECT_GT(glidesFor(), 2);

    pull({300, 300}, {600, 300});
    // Half a second of rest before lifting must use up the speed of the pull.
    driver.wait(0.5);
    engine.input.release(1);
    EXPECT_LT(glidesFor(), 0.01f);

    pull({600, 300}, {300, 300});
    // A jump in the middle of a pull has to discard the collected speed, or the release would
    // carry the camera away from its target.
    island().camera()->JumpToTarget({10, 0, 10});
    engine.input.release(1);
    EXPECT_LT(glidesFor(), 0.01f);

    for (const float rolls : {1.f, 2.f}) {  // a thumb that only taps rolls this many millimetres
        // (0.8, 0.6) has length 1, so the finger travels exactly one or two millimetres whatever
        // the screen's density.
        pull({600, 300}, glm::vec2(600, 300) + rolls * engine.presses.millimetre() * glm::vec2(0.8f, 0.6f));
        driver.wait(Driver::frame);
        engine.input.release(1);
        EXPECT_LT(glidesFor(), 0.01f) << rolls;
    }

    // A pinch beyond the closest view takes a while to spring back. Meanwhile the next finger can
    // already move the ground.
    engine.input.press({400, 270}, 1);
    pull({560, 270}, {900, 270}, 2);
    engine.input.release(1);
    engine.input.release(2);
    driver.wait(Driver::frame);
    const glm::vec3 pinched = at();
    pull({600, 300}, {300, 300});
    // The zoom is still springing back here, and that must neither block the new drag nor, once
    // the finger has rested and lifted, push the camera on.
    EXPECT_GT(flat(at(), pinched), 1);
    driver.wait(0.1);
    engine.input.release(1);
    EXPECT_LT(glidesFor(), 0.01f);
}

TEST_F(Island, ItemsChangeInsideTheCallThatWritesTheirState) {
    Whiteboard& player = game().whiteboard;
    EXPECT_EQ(lookOf("Well"), "well-worn(Clone)");
    player.SetKeyValue("Well_State", 1);
    EXPECT_EQ(lookOf("Well"), "well-1(Clone)");
    // Skin 2 shows well-3: the number in the look's name is not the number that is written. No
    // frame runs between a write and its check.
    player.SetKeyValue("Well_Skin", 2);
    EXPECT_EQ(lookOf("Well"), "well-3(Clone)");
    player.SetKeyValue("Well_State", 9);  // there is no such look, so the well keeps its own
    EXPECT_EQ(lookOf("Well"), "well-3(Clone)");
    EXPECT_EQ(island().GetMetagameItem("Nowhere"), nullptr);
}

TEST_F(Island, AnObstacleThatIsClearedOpensTheWay) {
    const NavMesh& ground = island().Root()->get<IslandNavigation>()->mesh;
    const glm::vec3 thicket = island().GetMetagameItem("GroveThicket")->object().position();
    // True if there is walkable ground within half a unit of the thicket. The mesh is held by
    // reference, so a change made by the whiteboard write shows without fetching it again.
    const auto free = [&] { return ground.nearest(thicket, 0.5f).has_value(); };
    ASSERT_FALSE(free());
    game().whiteboard.SetKeyValue("GroveThicket_State", 1);
    EXPECT_TRUE(free());
}

TEST(Gorge, NobodyWalksThroughTheRiverOnceItRuns) {
    // Builds its own stage instead of using the fixture, because it needs different options and a
    // journey to island 3.
    GameStage stage({.fetched = true, .wholeIsland = true});
    stage.travelTo(3);
    const NavMesh& ground = stage.island().Root()->get<IslandNavigation>()->mesh;
    // Given in the river's own space and turned into a world position, so the spot moves along
    // with the river.
    const glm::vec3 inItsBed = stage.driver.find("River")->toWorld({-2.2f, 0, 0.4f});
    EXPECT_TRUE(ground.nearest(inItsBed, 0.5f));
    stage.game().whiteboard.SetKeyValue("RiverRaft_State", 2);
    EXPECT_FALSE(ground.nearest(inItsBed, 0.5f));
}

TEST(Gorge, WhoStoodInItsBedIsFoundBesideTheRiver) {
    GameStage stage({.fetched = true, .wholeIsland = true});
    stage.travelTo(3);
    // Asks for Otto at each use, since the second journey to the island lies between placing him
    // and checking him.
    const auto otto = [&]() -> MetaCharacterController& {
        return *stage.island().people().GetOrCreateCharacter("Otto");
    };
    otto().WarpAgent(stage.driver.find("River")->toWorld({-2.2f, 0, 0.4f}));
    // Saved while the bed is still walkable. The stored spot is therefore inside the river when
    // the island is entered again, and he has to be moved to ground he can stand on.
    stage.island().people().SaveCharacterToWhiteboard("Otto");
    stage.game().whiteboard.SetKeyValue("RiverRaft_State", 2);
    stage.travelTo(3);
    const NavMesh& ground = stage.island().Root()->get<IslandNavigation>()->mesh;
    EXPECT_TRUE(ground.nearest(otto().object().position(), 0.1f));
}

TEST_F(Island, CharactersWalkAroundTheHutAndStandThereAgainAfterAReload) {
    const glm::vec3 behindTheHut(16.6f, 0, 3.4f);
    int arrivals = 0;
    derov().OnStepCompleted.connect([&](MetaCharacterController&) { ++arrivals; });
    derov().MoveTo(behindTheHut);
    derov().SetAnimation("Walk", 0, 4, 0.2);
    const glm::vec3 hut = island().GetMetagameItem("Hut")->object().position();
    // Starts larger than any distance expected here, and the wait's condition lowers it as it is
    // checked. A straight line through the hut would bring it below 1.7.
    float nearest = 100;
    driver.waitFor("the arrival", [&] {
        nearest = std::min(nearest, flat(derov().object().position(), hut));
        return arrivals > 0;
    });
    EXPECT_GT(nearest, 1.7f);
    driver.wait(1);
    // A second more shows that the arrival is reported once and not again while she stands there.
    EXPECT_EQ(arrivals, 1);
    EXPECT_LT(flat(derov().object().position(), behindTheHut), 0.2f);

    island().people().SaveCharacterToWhiteboard("Derov");
    // Two saved people who must not appear: a name the game does not know, which is logged and
    // deleted from the whiteboard, and Otto, whose entry places him on island 3.
    game().whiteboard.SetKeyValue("XCHAR_Nobody", 1);
    game().whiteboard.SetKeyValue("XCHAR_Otto", Whiteboard::FloatAsInt(5));
    game().whiteboard.SetKeyValue("ICHAR_Otto", 3);
    game().SaveWhiteboardData();
    expectLog("WB invalid character found Nobody");
    reload();
    EXPECT_LT(flat(derov().object().position(), behindTheHut), 0.2f);
    EXPECT_EQ(island().people().GetCharacter("Otto"), nullptr);  // he is on another island
    EXPECT_FALSE(game().whiteboard.HaveData("XCHAR_Nobody"));
    // Destroying somebody must also remove the saved position, otherwise the next reload would
    // bring her back.
    island().people().DestroyCharacter("Derov");
    game().SaveWhiteboardData();
    reload();
    EXPECT_EQ(island().people().GetCharacter("Derov"), nullptr);
}

TEST_F(Island, AClipIsDoneWhenItsLastRoundBeginsToFade) {
    Seconds done = -1;
    const Seconds begun = engine.clock.game();
    derov().OnStepCompleted.connect([&](MetaCharacterController&) { done = engine.clock.game() - begun; });
    derov().Play();
    derov().SetAnimation("Walk", 2, 0, 0.3);
    driver.wait(3);
    // Two rounds of 0.6 seconds less the fade of 0.3 make 0.9 seconds. The step ends when the fade
    // starts, so that the next clip can blend in.
    EXPECT_NEAR(done, 2 * 0.6 - 0.3, 0.06);
    EXPECT_TRUE(derov().object().get<Animation>()->playing("Derov_Idle"));
}

TEST_F(Island, PlayLeadsIntoALevelAndEverybodyIsAliveAfterIt) {
    driver.press("ButtonPlay");
    driver.wait(0.5);
    driver.press("ButtonPlay");  // the button in the popup
    driver.wait(0.1);
    EXPECT_EQ(game().Mode(), GameMode::Core);
    EXPECT_FALSE(island().Root()->active());
    EXPECT_FALSE(engine.mayRest()) << "it loads";
    driver.wait(4);  // the loading screen closes itself
    EXPECT_TRUE(engine.mayRest());
    // The island was switched off during the level, so both its display and the idle clip have to
    // start again on the way back.
    game().BackFromLevelToMeta();
    driver.wait(0.2);
    EXPECT_TRUE(island().display().IsMetagameUIActive());
    EXPECT_TRUE(derov().object().get<Animation>()->playing("Derov_Idle"));

    set(LIVES, 0);
    driver.press("ButtonPlay");
    EXPECT_TRUE(shown("OutofLivesV2(Clone)"));
    set(LIVES, 1);  // a life has come back, so the level can begin
    // The popup for missing lives gives way to the level's popup by itself, with no press in
    // between.
    driver.wait(0.1);
    EXPECT_TRUE(shown("playPopupRegular(Clone)"));
    driver.wait(0.5);
    driver.press("ButtonClose");
    set(LOYALTY_RESET_TIME, std::numeric_limits<int>::max());  // today's present is taken
    set(CURRENT_LEVEL, game().levels.GetMaxLevelID() + 1);
    // The current level is one past the last, so there is nothing to play and the button opens the
    // notice instead.
    driver.press("ButtonPlay");
    EXPECT_TRUE(shown("MoreQuest&LevelsComingSoonLegendary(Clone)"));  // this test's game has no quests
}

TEST_F(Island, RestsBehindAnotherWindowWhileNoScenePlays) {
    EXPECT_TRUE(engine.mayRest());
    // The answer is taken from this callback at the moment of asking, so no frame is needed before
    // the check.
    island().PlaysScene = [] { return true; };
    EXPECT_FALSE(engine.mayRest());
}

TEST_F(Island, TheDisplayComesBackWithTheLastPopupThatHidIt) {
    island().display().AddHideUIRequest();
    island().display().AddHideUIRequest();
    // Requests are counted: two hide the display, and removing one leaves it hidden until the
    // other goes too.
    island().display().RemoveHideUIRequest();
    EXPECT_FALSE(island().display().IsMetagameUIActive());
    island().display().RemoveHideUIRequest();
    EXPECT_TRUE(island().display().IsMetagameUIActive());
}

TEST_F(Island, WhatASceneRaisesLiesUnderTheSeaUntilThen) {
    const Ref<SceneObject> rocks = driver.find("LowTide");
    ASSERT_TRUE(rocks);
    const float sunk = rocks->position().y;
    EXPECT_FALSE(rocks->child(0)->active());
    const WhiteboardEntry raised = game().whiteboard.GetData("RisingIsland_LookoutBar");
    raised->add(1);
    driver.wait(2);
    EXPECT_TRUE(rocks->child(0)->active());
    EXPECT_FLOAT_EQ(rocks->position().y, sunk + 0.5f);
    // A further step of the same entry must not lift the rocks by another 0.5.
    raised->add(1);
    driver.wait(2);
    EXPECT_FLOAT_EQ(rocks->position().y, sunk + 0.5f) << "once";
    game().SaveWhiteboardData();
    reload();
    // Found again because the scene was reloaded. The height is compared with the value from
    // before the rise, so rocks that stayed sunk or rose twice would both fail.
    EXPECT_FLOAT_EQ(driver.need("LowTide").position().y, sunk + 0.5f);
}

}  // namespace
