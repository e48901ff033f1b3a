#pragma once

#include "engine/scene/Stage.h"
#include "files/Files.h"
#include "render/Camera.h"
#include "render/Painter.h"
#include "render/SpriteRenderer.h"
#include "render/Window.h"

#include <fmt/format.h>

// A world that is drawn off screen, and can be looked at point by point.
struct Drawn : Stage {
    static Window::Settings settings(glm::ivec2 size) { return {.size = size, .offScreen = true}; }
    explicit Drawn(glm::ivec2 size = {160, 90}) : window(settings(size)) {
        setResourceFolder(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "resources");
        painter.emplace();
        scene.shared<Visuals>().screen = size;
        SceneObject& eye = scene.create("MainCamera");
        eye.setPosition({0, 0, -20});
        camera = eye.add<Camera>();
        camera->setOrthographicSize(4.5f);  // 16 x 9 units, 10 points each
    }

    // A coloured square of one unit.
    SpriteRenderer& square(const Colour& colour, const glm::vec3& at, Asset<Sprite> sprite = {}) {
        SceneObject& object = scene.create("Square");
        object.setPosition(at);
        auto& renderer = object.add<SpriteRenderer>();
        renderer.setSprite(sprite ? sprite : white);
        renderer.setColour(colour);
        return renderer;
    }

    // "#rrggbb" of the point where this place in the world is drawn.
    std::string colourAt(const glm::vec2& world) {
        draw();
        const Picture picture = painter->picture();
        const glm::ivec2 point = camera->worldToScreen({world, 0});
        const std::size_t at =
            static_cast<std::size_t>((picture.height - 1 - point.y) * picture.width + point.x) * 4;
        return fmt::format(
            "#{:02x}{:02x}{:02x}", picture.rgba[at], picture.rgba[at + 1], picture.rgba[at + 2]);
    }
    const Painter::Counts& draw() {
        frame();
        painter->draw(scene);
        return painter->counts();
    }

    Window window;
    std::optional<Painter> painter;
    Ref<Camera> camera;
    Asset<Sprite> white = plain(100);

    static Asset<Sprite> plain(int side, const std::array<std::uint8_t, 4>& colour = {255, 255, 255, 255}) {
        Picture picture{side, side, {}};
        for (int i = 0; i < side * side; ++i)
            picture.rgba.insert(picture.rgba.end(), colour.begin(), colour.end());
        return Sprite::ofWhole(std::make_shared<Texture>(std::move(picture)));
    }
};
