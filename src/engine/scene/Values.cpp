#include "scene/Values.h"

#include "base/Faults.h"
#include "scene/SceneObject.h"

#include <fmt/format.h>

#include <charconv>

namespace {

template <int n, class Vector>
void readVector(const RecordReader& reader, const Json& json, Vector& value) {
    constexpr std::string_view names[] = {"x", "y", "z", "w"};
    if (json.is_number()) {
        for (int i = 0; i < n; ++i) value[i] = json.get<float>();
    } else if (json.is_object()) {
        for (int i = 0; i < n; ++i)
            if (const Json* part = reader.find(json, names[i])) reader.at(names[i]).read(*part, value[i]);
    } else {
        if (!json.is_array() || json.size() != n)
            reader.wrongKind(json, fmt::format("a list of {} numbers", n));
        for (int i = 0; i < n; ++i)
            reader.at(static_cast<std::size_t>(i)).read(json[static_cast<std::size_t>(i)], value[i]);
    }
}

}  // namespace

std::optional<Colour> colourFrom(std::string_view text) {
    if (!text.starts_with('#')) return std::nullopt;
    text.remove_prefix(1);
    std::uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
    const auto digit = [bits](int shift) { return static_cast<float>(bits >> shift & 0xF) / 15; };
    switch (text.size()) {
    case 3: return Colour{digit(8), digit(4), digit(0), 1};
    case 6: return Colour{part(16), part(8), part(0), 1};
    case 8: return Colour{part(24), part(16), part(8), part(0)};
    default: return std::nullopt;
    }
}

Colour mix(const Colour& from, const Colour& to, float part) {
    const auto between = [part](float a, float b) { return a + (b - a) * part; };
    return {between(from.r, to.r), between(from.g, to.g), between(from.b, to.b), between(from.a, to.a)};
}

void readValue(const RecordReader& reader, const Json& json, Colour& value) {
    if (json.is_string()) {
        const std::optional<Colour> colour = colourFrom(json.get_ref<const std::string&>());
        if (!colour) reader.wrongKind(json, "a colour such as \"#ff8800\"");
        value = *colour;
    } else {
        glm::vec4 parts(1);
        readVector<4>(reader, json, parts);
        value = {parts.r, parts.g, parts.b, parts.a};
    }
}
void readValue(const RecordReader& reader, const Json& json, glm::vec2& value) {
    readVector<2>(reader, json, value);
}
void readValue(const RecordReader& reader, const Json& json, glm::vec3& value) {
    readVector<3>(reader, json, value);
}
void readValue(const RecordReader& reader, const Json& json, glm::vec4& value) {
    readVector<4>(reader, json, value);
}

Json writeValue(const RecordWriter& writer, const glm::vec2& value) {
    return {{"x", writer.write(value.x)}, {"y", writer.write(value.y)}};
}
Json writeValue(const RecordWriter& writer, const glm::vec3& value) {
    return {{"x", writer.write(value.x)}, {"y", writer.write(value.y)}, {"z", writer.write(value.z)}};
}

const TemplateContext& detail::contextOf(const RecordReader& reader) {
    const auto* context = dynamic_cast<const TemplateContext*>(reader.style.context);
    if (!context) reader.fail("can stand only in a template");
    return *context;
}

void readValue(const RecordReader& reader, const Json& json, Ref<SceneObject>& value) {
    value = nullptr;
    if (json.is_null()) return;
    if (!json.is_string()) reader.wrongKind(json, "the path of an object");
    const auto& path = json.get_ref<const std::string&>();
    value = detail::contextOf(reader).object->find(path);
    if (!value) reader.fail(fmt::format("leads to '{}', where no object is", path));
}

Component& detail::componentAt(const RecordReader& reader, const Json& path, bool (*fits)(const Component&),
    const std::type_info& type) {
    Ref<SceneObject> object;
    readValue(reader, path, object);
    for (const auto& component : object->components())
        if (fits(*component)) return *component;
    reader.fail(fmt::format("leads to '{}', which has no {}", path.dump(), typeName(type)));
}
