#include "render/ShaderValues.h"

#include "render/Texture.h"

#include <algorithm>
#include <deque>

namespace {

struct Names {
    std::map<std::string, int, std::less<>> numbers;
    std::deque<std::string> texts;
};
Names& names() {
    static Names all;
    return all;
}

}  // namespace

ValueName::ValueName(std::string_view name) {
    auto& [numbers, texts] = names();
    const auto found = numbers.find(name);
    if (found != numbers.end()) {
        m_number = found->second;
    } else {
        m_number = static_cast<int>(texts.size());
        texts.emplace_back(name);
        numbers.emplace(name, m_number);
    }
}

const std::string& ValueName::text() const { return names().texts[static_cast<std::size_t>(m_number)]; }

void ShaderValues::put(ValueName name, ShaderValue value) {
    const auto found = std::ranges::find(m_values, name, &Entry::name);
    if (found != m_values.end())
        found->value = std::move(value);
    else
        m_values.push_back({name, std::move(value)});
}

const ShaderValue* ShaderValues::find(ValueName name) const {
    for (const Entry& entry : m_values)
        if (entry.name == name) return &entry.value;
    return nullptr;
}

std::optional<float> ShaderValues::number(ValueName name) const {
    const ShaderValue* value = find(name);
    const auto* numbers = value ? std::get_if<glm::vec4>(value) : nullptr;
    return numbers ? std::optional(numbers->x) : std::nullopt;
}

void readValue(const RecordReader& reader, const Json& json, ShaderValues& values) {
    if (!json.is_object()) reader.wrongKind(json, "an object");
    values.clear();
    for (const auto& [name, value] : json.items()) {
        const RecordReader here = reader.at(name);
        if (value.is_number()) {
            values.set(name, value.get<float>());
        } else if (value.is_string() && value.get_ref<const std::string&>().starts_with('#')) {
            Colour colour;
            readValue(here, value, colour);
            values.set(name, colour);
        } else if (value.is_string()) {
            Asset<Texture> texture;
            readValue(here, value, texture);
            values.set(name, texture);
        } else if (value.is_array() && value.size() >= 2 && value.size() <= 4) {
            glm::vec4 numbers(0);
            for (std::size_t i = 0; i < value.size(); ++i)
                here.at(i).read(value[i], numbers[static_cast<int>(i)]);
            values.set(name, numbers);
        } else {
            here.wrongKind(value, "a number, a list of 2 to 4, a colour or the key of a picture");
        }
    }
}
