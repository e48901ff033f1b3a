#include "engine/ui/Screen.h"

#include "meta/Components.h"

#include <gtest/gtest.h>

namespace {

class Ambience : public testing::Test, protected Screen {
protected:
    Ambience() { addMetaComponents(types); }
};

TEST_F(Ambience, AClockShowsTheLocalTime) {
    constexpr std::int64_t minute = 60'000, hour = 60 * minute;
    clock.setUtc(13 * hour + 45 * minute);
    clock.setZone(2 * hour);
    const SceneObject& dial = show(R"({"ClockController": {"hours": "Hours", "minutes": "Minutes"},
        "children": [{"name": "Hours"}, {"name": "Minutes"}]})");
    frame(0);
    const auto tip = [&](const char* hand) { return dial.find(hand)->toWorld({0, 1, 0}); };
    EXPECT_LT(glm::distance(tip("Hours"), {1, 0, 0}), 1e-5f);  // shows three o'clock until it strikes four
    EXPECT_LT(glm::distance(tip("Minutes"), {-1, 0, 0}), 1e-5f);
}

TEST_F(Ambience, ShadersFindTheStarsThatHaveTurned) {
    show(R"({"StarCubemapRotation": {}})");
    const auto inTheSky = [&](const glm::vec3& seen) {
        const ShaderValue* value = scene.shared<Visuals>().values.find("_CubeLightRotation");
        return glm::vec3(std::get<glm::mat4>(*value) * glm::vec4(seen, 0));
    };
    frame(0);
    EXPECT_LT(glm::distance(inTheSky({0, 1, 0}), {0, 1, 0}), 1e-5f);
    for (int i = 0; i < 9; ++i) frame(0.1);  // a quarter of a turn about each axis
    EXPECT_LT(glm::distance(inTheSky({0, 1, 0}), {0, 0, 1}), 1e-5f);
    EXPECT_LT(glm::distance(inTheSky({0, 0, -1}), {1, 0, 0}), 1e-5f);
}

}  // namespace
