#pragma once

#include "render/fwd.h"
#include "scene/Values.h"

#include <glm/mat4x4.hpp>

#include <optional>
#include <variant>

// The name of a shader value ("_Darkness"), held as a number: make it once, then comparing costs nothing.
class ValueName {
public:
    ValueName(std::string_view name);
    ValueName(const std::string& name) : ValueName(std::string_view(name)) {}
    ValueName(const char* name) : ValueName(std::string_view(name)) {}
    [[nodiscard]] const std::string& text() const;
    friend bool operator==(ValueName, ValueName) = default;

private:
    int m_number;
};

// A single number is x of the vector; a colour is x, y, z, w.
using ShaderValue = std::variant<glm::vec4, glm::mat4, Asset<Texture>>;

// Values for shaders, by name. A shader looks for a value in three such tables: first the renderer's own,
// then the material's, then the global one of the world.
class ShaderValues {
public:
    void set(ValueName name, float value) { put(name, glm::vec4(value, 0, 0, 0)); }
    void set(ValueName name, const glm::vec2& value) { put(name, glm::vec4(value, 0, 0)); }
    void set(ValueName name, const glm::vec3& value) { put(name, glm::vec4(value, 0)); }
    void set(ValueName name, const glm::vec4& value) { put(name, value); }
    void set(ValueName name, const Colour& value) {
        put(name, glm::vec4(value.r, value.g, value.b, value.a));
    }
    void set(ValueName name, const glm::mat4& value) { put(name, value); }
    void set(ValueName name, Asset<Texture> value) { put(name, std::move(value)); }
    void clear() { m_values.clear(); }

    [[nodiscard]] const ShaderValue* find(ValueName name) const;  // none when it isn't set here
    [[nodiscard]] std::optional<float> number(ValueName name) const;
    [[nodiscard]] bool empty() const { return m_values.empty(); }

private:
    struct Entry {
        ValueName name;
        ShaderValue value;
    };
    void put(ValueName name, ShaderValue value);
    std::vector<Entry> m_values;  // few, so that walking them is the fastest search
};

// {"_Alpha": 0.5, "_Centre": [1, 2], "_Color": "#ff8800", "_IconTex": "pictures/icon"}
void readValue(const RecordReader& reader, const Json& json, ShaderValues& values);
