#include "board_view/BoardBGBuilder.h"

#include "board_view/ScreenFit.h"
#include "render/Visuals.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"

#include <array>

namespace {
// The canvas "KeptPlace" draws the level's background only once and keeps the picture. With this sorting
// order the tray becomes part of that picture.
constexpr int withThePlace = -10;
}  // namespace

void BoardBGBuilder::wake() {
    object().need<SpriteRenderer>().setOrder(withThePlace);
    Quorb::Utils::scaleTransformByAspectRatio(object(), scene().shared<Visuals>().screen);
}

void BoardBGBuilder::darken() { setLight(0.5f); }
void BoardBGBuilder::clarify() { setLight(1); }

void BoardBGBuilder::setLight(float strength) {
    auto& picture = object().need<SpriteRenderer>();
    const Colour light{strength, strength, strength};
    if (picture.colour() == light) return;
    picture.setColour(light);
    // A dark tray is drawn in front of the layer that darkens the place.
    picture.setOrder(strength < 1 ? 0 : withThePlace);
    hasChanged();
}

// Tells the canvas "KeptPlace" that the tray has changed. The canvas keeps a picture of the background with
// the tray, and has to draw that picture anew.
void BoardBGBuilder::hasChanged() {
    if (const SceneObject* kept = scene().find("KeptPlace")) kept->need<Canvas>().lookBehindAgain();
}

void BoardBGBuilder::Build(const CellGrid& cells) {
    clarify();
    const int width = static_cast<int>(cells.size());
    const int height = cells.empty() ? 0 : static_cast<int>(cells[0].size());
    const auto exists = [&](int x, int y) -> std::size_t {
        return x >= 0 && x < width && y >= 0 && y < height &&
               cells[static_cast<std::size_t>(x)][static_cast<std::size_t>(y)].has_value();
    };
    // The pictures for a point. The number of a picture is the sum over the cells that exist around the
    // point: upper left 8, upper right 4, lower left 2, lower right 1.
    const std::array<const Picture*, 16> borders = {nullptr, &bg2CornerOutLT, &bg2CornerOutRT, &bg2SideTop,
        &bg2CornerOutLB, &bg2SideLeft, &bg2CornerTwinA, &bg2CornerInLT, &bg2CornerOutRB, &bg2CornerTwinB,
        &bg2SideRight, &bg2CornerInRT, &bg2SideBottom, &bg2CornerInLB, &bg2CornerInRB, &bg2Middle};

    std::vector<glm::vec2> points, uvs;
    std::vector<std::uint16_t> triangles;
    for (int x = -1; x < width; ++x)
        for (int y = -1; y < height; ++y) {
            const Picture* const picture = borders[8 * exists(x, y) + 4 * exists(x + 1, y) +
                                                   2 * exists(x, y + 1) + exists(x + 1, y + 1)];
            if (!picture || !*picture) continue;
            const glm::vec2 at{static_cast<float>(x + 1) - static_cast<float>(width) / 2,
                static_cast<float>(height) / 2 - static_cast<float>(y + 1)};
            const auto base = static_cast<std::uint16_t>(points.size());
            for (const glm::vec2& point : (*picture)->points()) points.push_back(at + point);
            uvs.insert(uvs.end(), (*picture)->uvs().begin(), (*picture)->uvs().end());
            for (const std::uint16_t corner : (*picture)->triangles())
                triangles.push_back(static_cast<std::uint16_t>(base + corner));
        }
    // All pictures lie in one atlas, so that the whole tray is one sprite.
    auto tray = std::make_shared<Sprite>(
        bg2Middle->texture(), TextureArea(), glm::vec2(width + 1, height + 1) * 100.f);
    tray->setShape(std::move(points), std::move(uvs), std::move(triangles));
    object().need<SpriteRenderer>().setSprite(std::move(tray));
    hasChanged();
}
