#pragma once

#include "render/Mesh.h"
#include "scene/Component.h"

// Shows the world as seen from its object, looking along the object's z, without perspective.
//
// Points of the screen count from its lower left corner; their z is the distance from the camera.
class Camera : public Component {
public:
    // Half of the height that is seen.
    [[nodiscard]] float orthographicSize() const { return m_orthographicSize; }
    void setOrthographicSize(float size) { m_orthographicSize = size; }
    [[nodiscard]] float aspect() const;  // width by height
    // The part of the screen that the camera fills: all of it, from (0, 0) to (1, 1), unless told otherwise.
    struct Part {
        glm::vec2 low{0, 0}, high{1, 1};
        friend bool operator==(const Part&, const Part&) = default;
    };
    [[nodiscard]] const Part& part() const { return m_part; }
    void setPart(const Part& part) { m_part = part; }
    [[nodiscard]] bool fillsScreen() const { return m_part == Part(); }
    [[nodiscard]] glm::vec2 size() const;                            // of `part()`, in points
    [[nodiscard]] bool reaches(const glm::vec2& screen) const;       // whether the camera fills this point
    [[nodiscard]] std::uint32_t layers() const { return m_layers; }  // bit n: layer n of objects
    void setLayers(std::uint32_t layers) { m_layers = layers; }
    [[nodiscard]] float depth() const { return m_depth; }  // cameras with a lower depth are drawn first
    void setDepth(float depth) { m_depth = depth; }
    // The colour behind the world. None: the camera draws on top of what earlier cameras drew.
    [[nodiscard]] const std::optional<Colour>& background() const { return m_background; }
    void setBackground(std::optional<Colour> colour) { m_background = colour; }

    [[nodiscard]] glm::vec3 worldToScreen(const glm::vec3& world) const;
    [[nodiscard]] glm::vec3 screenToWorld(const glm::vec3& screen) const;
    struct Ray {
        glm::vec3 from, along;
        [[nodiscard]] glm::vec3 onGround(float height = 0) const;  // where the ray meets y = height
    };
    [[nodiscard]] Ray screenRay(const glm::vec2& screen) const;

    [[nodiscard]] glm::mat4 worldToClip() const;  // the screen reaches from -1 to 1

    static constexpr auto record() {
        return fields(field(&Camera::m_orthographicSize, "size"), field(&Camera::m_layers, "layers"),
            field(&Camera::m_depth, "depth"), field(&Camera::m_background, "background"));
    }

protected:
    void enable() override;
    void disable() override;

private:
    [[nodiscard]] glm::vec2 middle() const;  // of its part of the screen
    float m_orthographicSize = 5;
    std::uint32_t m_layers = ~0u;
    float m_depth = 0;
    Part m_part;
    std::optional<Colour> m_background = Colour{0, 0, 0, 1};
};
