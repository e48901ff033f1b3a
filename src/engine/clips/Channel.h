#pragma once

#include "render/ShaderValues.h"
#include "scene/SceneObject.h"

#include <glm/vec4.hpp>

#include <optional>

// One value that a clip moves: of an object ("at", "turn", "scale", "active", "rect.at", "rect.size"), of one
// of its components ("Image.fillAmount"), or a value for its shader ("SpriteRenderer.values._Alpha"). With
// ".x" to ".w" behind the name it is a single number of that value. A channel is found once by its name, then
// read and written in every frame.
class Channel {
public:
    // Finds a value by its name. Returns none if there is no such value.
    static std::optional<Channel> find(SceneObject& object, std::string_view member);

    [[nodiscard]] glm::vec4 read() const;
    void write(const glm::vec4& value) const;  // does nothing when the object or the component is gone
    [[nodiscard]] bool steps() const;  // whether the value jumps, since it is on or off, or a whole number
    [[nodiscard]] bool turns() const { return m_kind == Kind::turn; }

private:
    enum class Kind {
        at,
        turn,
        scale,
        active,
        rectAt,
        rectSize,
        flag,
        whole,
        number,
        two,
        three,
        colour,
        shader
    };
    [[nodiscard]] glm::vec4 readWhole() const;
    void writeWhole(const glm::vec4& value) const;

    Kind m_kind = Kind::at;
    int m_axis = -1;  // one number of the value; -1: all of them
    Ref<SceneObject> m_object;
    Ref<Component> m_component;
    void* m_member = nullptr;  // a member of the component, valid as long as that lives
    std::optional<ValueName> m_shaderValue;
    // The rotation that was written last, with its angles: finding them again from the rotation is costly.
    mutable glm::quat m_turned{1, 0, 0, 0};
    mutable glm::vec3 m_angles{0, 0, 0};
};
