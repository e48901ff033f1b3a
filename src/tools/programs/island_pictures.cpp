// Takes pictures of an island off screen, for whoever works on it: of the places that are named, or
// else of each area.

#include "GameStage.h"

#include "Story.h"
#include "base/Usage.h"
#include "content/Islands.h"
#include "meta/IslandsMapPopup.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"

#include <fmt/format.h>

#include <cstdio>

namespace {

// Gives the places to picture when none is named on the command line. The second number of each is
// z, the other direction on the ground, and not a height.
std::vector<glm::vec2> areasOf(int island) {
    std::vector<glm::vec2> places;
    if (island == 1) places.push_back({33, -14.9f});  // where the ferry lands
    // Areas are numbered from 1 without a gap, and the first that belongs to no island ends the
    // list. An area without a place on this island is passed over.
    for (int area = 1; IslandsMapPopup::islandOf(area) != 0; ++area)
        if (const auto place = IslandsMapPopup::placeOf(area, island)) places.push_back({place->x, place->z});
    return places;
}

// Puts people in a row before the middle of the picture.
void show(GameStage& stage, const std::vector<std::string>& people, const glm::vec3& middle) {
    constexpr float towardsTheViewer = -135, apart = 1.3f;
    // Half the length of the row lies on each side of the middle: three people stand at -1.3, 0
    // and 1.3.
    float right = -apart * static_cast<float>(people.size() - 1) / 2;
    for (const std::string& one : people) {
        const std::size_t colon = one.find(':');
        MetaCharacterController* who = stage.island().people().GetOrCreateCharacter(one.substr(0, colon));
        if (!who) throw std::runtime_error("nobody is called " + one.substr(0, colon));
        // The row runs diagonally over the ground. The factor is one over the root of two, so
        // neighbours stay 1.3 apart although x and z both change, each by about 0.92.
        who->object().setPosition(middle + glm::vec3(right, 0, -right) * 0.7071f);
        who->object().setAngles({0, towardsTheViewer + 30, 0});
        who->SetAnimation(one.substr(colon + 1), 0, 0, 0);
        right += apart;
    }
}

}  // namespace

constexpr Usage usage{.leastWords = 4, .ways = R"(
island_pictures FOLDER 1 worn 2400x1080              as a new player finds the first island
island_pictures FOLDER 2 mended 1440x1080 44,56      the second one at 44, 56 with everything mended
island_pictures FOLDER 1 worn 2400x1080 14,0 Derov:Wave Pip:Walk    and what somebody does there
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    int island = 0, width = 0, height = 0;
    const bool isMended = argv[3] == std::string_view("mended");
    // The island is read within the condition itself, and a word that is no number becomes 0,
    // which is refused like any island below 1.
    if ((!isMended && argv[3] != std::string_view("worn")) || (island = std::atoi(argv[2])) < 1 ||
        island > islandCount || std::sscanf(argv[4], "%dx%d", &width, &height) != 2)
        return usage.refuse();
    GameStage stage({.pictures = argv[1],
        .screen = {.width = width, .height = height},
        .fetched = true,
        .wholeIsland = true});
    if (island > 1) stage.travelTo(island);
    if (isMended) mendEverything(stage.game());
    std::vector<glm::vec2> places = areasOf(island);
    // Any further word replaces the list of areas. People are put only at places that are named,
    // so without one there is no picture.
    if (argc > 5) places.clear();
    std::vector<std::string> people;
    for (int i = 5; i < argc; ++i) {
        float x = 0, z = 0;
        // Two numbers with a comma are a place, and all else is a person: 14,0 is read as x 14 and
        // z 0, while Derov:Wave goes to the people.
        if (std::sscanf(argv[i], "%f,%f", &x, &z) == 2)
            places.push_back({x, z});
        else
            people.push_back(argv[i]);
    }
    for (const glm::vec2& place : places) {
        stage.island().camera()->JumpToTarget({place.x, 0, place.y});
        // The same people are moved on from place to place, so they must be put there before the
        // wait and the picture.
        if (!people.empty()) show(stage, people, {place.x, 0, place.y});
        stage.driver.wait(0.5);
        stage.driver.picture(fmt::format("{} {} {}", argv[3], place.x, place.y));
    }
    return 0;
}
