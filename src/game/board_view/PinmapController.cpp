#include "board_view/PinmapController.h"

#include "board_view/BlanketBuilder.h"
#include "catalogue/Coordinates.h"
#include "clips/Animation.h"
#include "scene/Motion.h"

#include <algorithm>
#include <cstdio>

namespace {

constexpr float cell = 0.92f;  // the size of a cell in templates

}  // namespace

void PinmapController::createPin(std::string_view what) {
    constexpr float DIR_GAP = 0.35f, OFFSET_Y_LEFT_RIGHT = -0.14f, OBJ_Z = -0.085f;
    constexpr float gaps[] = {0, 0, 0.3f, 0.25f};  // the distance between the pins of a side, by their number
    int side = 0, index = 0, count = 0;
    if (!pin || std::sscanf(std::string(what).c_str(), "%d %d %d", &side, &index, &count) != 3) return;
    const float along =
        (static_cast<float>(index) - static_cast<float>(count - 1) / 2) * gaps[std::clamp(count, 0, 3)];
    SceneObject& made = scene().instantiate(*pin, &object());
    switch (static_cast<EDirection>(side)) {
    case EDirection::LEFT: made.setLocalPosition({-DIR_GAP, along + OFFSET_Y_LEFT_RIGHT, OBJ_Z}); break;
    case EDirection::RIGHT: made.setLocalPosition({DIR_GAP, along + OFFSET_Y_LEFT_RIGHT, OBJ_Z}); break;
    case EDirection::UP: made.setLocalPosition({along, DIR_GAP, OBJ_Z}); break;
    default: made.setLocalPosition({along, -DIR_GAP, OBJ_Z}); break;
    }
    m_pins.emplace_back(made);
}

void PinmapController::RemovePin(int number) {
    const auto place = static_cast<std::size_t>(number);
    if (place >= m_pins.size() || !m_pins[place]) return;
    SceneObject& gone = *m_pins[place];
    auto* const clips = gone.get<Animation>();
    gone.destroyAfter(clips ? clips->play("Remove") : 0);
}

void PinmapMesh::createMap(std::string_view size) {
    constexpr float pictureWidth = 2.4f;  // cells
    int width = 0, height = 0;
    if (!paper || std::sscanf(std::string(size).c_str(), "%d %d", &width, &height) != 2) return;
    paper->setActive(true);
    paper->need<BlanketBuilder>().Build(width, height);
    paper->setLocalPosition({static_cast<float>(width - 1) / 2 * cell,
        -static_cast<float>(height - 1) / 2 * cell, paper->localPosition().z});
    const float fits = std::min(static_cast<float>(width) / pictureWidth, static_cast<float>(height));
    if (picture) picture->setLocalScale(picture->localScale() * std::min(fits, 1.6f) * 0.8f);
}

void PinmapMesh::RemoveMap(float over) {
    if (!paper) return;
    constexpr glm::vec3 down{0, -7, -1};
    moveLocalTo(*paper, paper->localPosition() + down, {.over = over, .ease = Ease::inCubic});
    turnTo(*paper, {0, 0, -16}, {.over = over, .ease = Ease::inSine});
    for (SpriteRenderer* part : paper->getAllBelow<SpriteRenderer>())
        animate<float>(
            part->object(), {.over = over / 2, .after = over / 2}, 0.f, [part] { return part->colour().a; },
            [part](float alpha) { part->setColour(part->colour().withAlpha(alpha)); });
}
