// Opens the game in a window, for laying out an island. The thing with the given name follows the mouse over
// the ground while A is held, and turns with the mouse while Q is held. Then its place is printed as the
// files in content/islands write it.

#include "Engine.h"
#include "OwnFolders.h"
#include "TemporaryFolder.h"
#include "base/Usage.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "meta/Positioning.h"
#include "quests/QuestsManager.h"
#include "render/Window.h"
#include "start/Loader.h"

#include <fmt/format.h>

#include <cstdio>
#include <iostream>

namespace {

// The nearest area, and the thing's distance from the area's middle, to the right and downwards.
std::string placeOf(const SceneObject& thing, const SceneObject& island) {
    const auto from = [&](const SceneObject* area) {
        return glm::vec3(glm::inverse(area->worldMatrix()) * glm::vec4(thing.position(), 1));
    };
    const SceneObject* nearest = nullptr;
    for (const MetagameItem* item : island.getAllBelow<MetagameItem>())
        if (const SceneObject* area = item->object().parent();
            !nearest || glm::length(from(area)) < glm::length(from(nearest)))
            nearest = area;
    const glm::vec3 at = from(nearest);
    return fmt::format("{}: {} at [{:.0f}, {:.0f}], turned by {:.0f}", nearest->name(), thing.name(),
        at.x * 100, at.z * -50, thing.angles().y);
}

Routine layOut(Engine& engine, std::string name) {
    MetaGame* island = nullptr;
    Ref<SceneObject> thing;
    for (; !thing; co_await nextFrame())
        if ((island = MetaGame::of(engine.scene)) && island->Root()) thing = island->Root()->findBelow(name);
    if (thing->get<MetaCharacterController>())
        thing->add<CharacterPositioning>();
    else
        thing->add<PropPositioning>();
    for (bool wasHeld = false; thing; co_await nextFrame()) {
        const bool held = engine.input.isHeld(Key('a')) || engine.input.isHeld(Key('q'));
        if (std::exchange(wasHeld, held) && !held) std::cout << placeOf(*thing, *island->Root()) << std::endl;
    }
}

}  // namespace

constexpr Usage usage{.leastWords = 1, .ways = R"(
place_things Well                 a thing, or one of the people: Derov
place_things Windmill FOLDER      on the island where the player is whose files lie there
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    const Path program = programFolder();
    const TemporaryFolder player;
    if (argc > 2) copyFolder(argv[2], player.path());
    replaceFile(player / "gdpr", "agreed");
    setResourceFolder(program / "resources");
    Engine engine({.writable = player.path(), .shipped = program / "content", .title = argv[1]});
    engine.window.needDisplay();
    std::vector<FeatureType> features;  // without the story, whose scenes would move people
    std::ranges::copy_if(allFeatures(), std::back_inserter(features),
        [](const FeatureType& each) { return each.type != typeid(QuestsManager); });
    Loader::begin(engine, features);
    engine.routines.start(layOut(engine, argv[1]));
    engine.run();
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
