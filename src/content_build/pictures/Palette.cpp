/*
 * Flattens the palette's JSON into a map from full names to colours, then rewrites any JSON tree
 * in place, swapping "@" strings for colours from that map. An unknown name or a bad strength
 * throws a DataError that names the file.
 */
#include "pictures/Palette.h"

#include "common/Sources.h"

#include <fmt/format.h>

#include <charconv>

Palette::Palette(const Path& file) {
    const Json json = readJsonFile(file);
    const auto steps = json.at("steps").get<std::vector<std::string>>();
    for (const auto& [name, value] : json.items()) {
        if (name == "steps") continue;
        // A list is paired with "steps" by position, and an empty step stands for the bare name:
        // steps "" and "dark" turn "red" into "red" and "red.dark".
        if (value.is_string())
            m_colours[name] = value.get<std::string>();
        else
            for (std::size_t i = 0; i < value.size() && i < steps.size(); ++i)
                m_colours[steps[i].empty() ? name : name + "." + steps[i]] = value[i].get<std::string>();
    }
}

const std::string* Palette::find(std::string_view name) const {
    const auto found = m_colours.find(name);
    return found == m_colours.end() ? nullptr : &found->second;
}

void Palette::fill(Json& json, std::string_view file) const {
    if (json.is_structured()) {
        for (Json& part : json) fill(part, file);
        return;
    }
    if (!json.is_string() || !json.get_ref<const std::string&>().starts_with('@')) return;
    const std::string text = json.get<std::string>().substr(1);
    const std::size_t slash = std::min(text.find('/'), text.size());
    const std::string* colour = find(text.substr(0, slash));
    if (!colour) throw DataError(fmt::format("{} names '@{}', which is not in the palette", file, text));
    json = *colour;
    if (slash == text.size()) return;
    // Stays -1 when no number follows the slash, so "@shade/" fails the range check.
    int percent = -1;
    const char* end = text.data() + text.size();
    if (std::from_chars(text.data() + slash + 1, end, percent).ptr != end || percent < 0 || percent > 100)
        throw DataError(fmt::format("{} names '@{}', whose strength is no percentage", file, text));
    // The strength becomes two hex digits: 60 gives 153, so "99" is appended.
    json = fmt::format("{}{:02x}", *colour, percent * 255 / 100);
}
