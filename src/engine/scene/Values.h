#pragma once

#include "base/Ref.h"
#include "data/Record.h"
#include "scene/Asset.h"
#include "scene/Component.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// The kinds of values in templates beyond those of plain JSON: points, colours, other objects, assets.

// A colour with parts from 0 to 1, not multiplied by alpha.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;
    [[nodiscard]] Colour withAlpha(float alpha) const { return {r, g, b, alpha}; }
    friend bool operator==(const Colour&, const Colour&) = default;
    friend Colour operator*(const Colour& x, const Colour& y) {
        return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a};
    }
};
std::optional<Colour> colourFrom(std::string_view text);  // "#rgb", "#rrggbb", "#rrggbbaa"
Colour mix(const Colour& from, const Colour& to, float part);

// What is needed for reading the values of a template.
struct TemplateContext : ReadContext {
    TemplateContext(AssetSource* from, SceneObject* of) : assets(from), object(of) {}
    AssetSource* assets;  // null: all assets read as none, without a message
    SceneObject* object;  // the object of the component that is being read; paths to other objects begin here
};

void readValue(const RecordReader& reader, const Json& json, Colour& value);  // "#rrggbb" or [r, g, b, a]
// Points are read from [x, y, ..], from {"x": ..}, or from one number for all parts.
void readValue(const RecordReader& reader, const Json& json, glm::vec2& value);
void readValue(const RecordReader& reader, const Json& json, glm::vec3& value);
void readValue(const RecordReader& reader, const Json& json, glm::vec4& value);
Json writeValue(const RecordWriter& writer, const glm::vec2& value);  // {"x":..,"y":..}
Json writeValue(const RecordWriter& writer, const glm::vec3& value);

namespace detail {
const TemplateContext& contextOf(const RecordReader& reader);
Component& componentAt(
    const RecordReader& reader, const Json& path, bool (*fits)(const Component&), const std::type_info& type);
}  // namespace detail

// Reads the path of an object: "." is the component's own object, "Icon/Glow" below it, "../Title" beside it.
void readValue(const RecordReader& reader, const Json& json, Ref<SceneObject>& value);
template <class T>
requires std::is_base_of_v<Component, T>
void readValue(const RecordReader& reader, const Json& json, Ref<T>& value) {
    const auto fits = [](const Component& component) {
        return dynamic_cast<const T*>(&component) != nullptr;
    };
    value = json.is_null() ? nullptr : dynamic_cast<T*>(&detail::componentAt(reader, json, fits, typeid(T)));
}

template <class T>
void readValue(const RecordReader& reader, const Json& json, Asset<T>& value) {
    value = nullptr;
    if (json.is_null()) return;
    if (!json.is_string()) reader.wrongKind(json, "the key of an asset");
    const auto& key = json.get_ref<const std::string&>();
    AssetSource* assets = detail::contextOf(reader).assets;
    if (key.empty() || !assets) return;
    value = assets->load<T>(key);
    if (!value) reader.fail("names '" + key + "', which does not exist");
}
