#include "Drawings.h"

#include "Palette.h"
#include "Sources.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

using Names = FileMap<std::string, std::string>;

struct Variant {
    std::string from;
    Names with;
    static constexpr auto record() {
        return fields(field(&Variant::from, "from"), field(&Variant::with, "with"));
    }
};

struct Variants {
    FileMap<std::string, FileMap<std::string, Names>> sets;
    FileMap<std::string, Variant> pictures;
    static constexpr auto record() {
        return fields(field(&Variants::sets, "sets"), field(&Variants::pictures, "pictures"));
    }
};

// Fills in the marks of drawings.
class Filler {
public:
    Filler(const Path& folder, const Palette& palette, const std::map<std::string, Variant>& variants)
        : m_folder(folder), m_palette(palette), m_variants(variants) {}

    std::string fill(const std::string& file, const Names& with) {
        return filled(withoutComments(need(readTextFile(m_folder / file), file, "is missing")), file, with);
    }

private:
    template <class T>
    static const T& need(const std::optional<T>& value, std::string_view file, std::string_view problem) {
        if (!value) throw DataError(fmt::format("pictures/{} {}", file, problem));
        return *value;
    }
    static std::string withoutComments(std::string text) {
        for (std::size_t begin; (begin = text.find("<!--")) != text.npos;) {
            const std::size_t end = text.find("-->", begin);
            text.erase(begin, end == text.npos ? text.npos : end + 3 - begin);
        }
        return text;
    }

    std::string filled(const std::string& text, const std::string& file, const Names& with) {
        std::string result = eachMark(file, text, "@(", ')', [&](const std::string& name) {
            const auto found = with.find(name);
            if (found == with.end())
                throw DataError(fmt::format("pictures/{}: nobody says what '{}' is", file, name));
            return found->second;
        });
        result = eachMark(
            file, result, "@[", ']', [&](const std::string& name) { return include(name, file, with); });
        return eachMark(
            file, result, "@{", '}', [&](const std::string& role) { return colour(role, file, with); });
    }

    template <class Replace>
    static std::string eachMark(const std::string& file, std::string_view text, std::string_view opening,
        char closing, Replace replace) {
        std::string result;
        for (std::size_t at; (at = text.find(opening)) != text.npos;) {
            const std::size_t end = text.find(closing, at);
            if (end == text.npos) throw DataError(fmt::format("pictures/{}: a mark is never closed", file));
            result += text.substr(0, at);
            result += replace(std::string(text.substr(at + 2, end - at - 2)));
            text.remove_prefix(end + 1);
        }
        return result += text;
    }

    std::string colour(const std::string& role, const std::string& file, const Names& with) const {
        const std::size_t dot = std::min(role.find('.'), role.size());
        const auto other = with.find(role.substr(0, dot));
        const std::string name = other == with.end() ? role : other->second + role.substr(dot);
        const std::string* found = m_palette.find(name);
        if (!found) throw DataError(fmt::format("pictures/{}: the palette has no '{}'", file, name));
        return *found;
    }

    // The drawings taken in may use the same ids, so each gets a prefix of its own.
    std::string include(const std::string& name, const std::string& file, const Names& ours) {
        const auto variant = m_variants.find(name);
        std::string from = name + ".svg";
        Names with = ours;
        if (variant != m_variants.end()) {
            from = variant->second.from;
            for (const auto& [key, value] : variant->second.with) with[key] = value;
        }
        if (++m_depth > 8) throw DataError(fmt::format("pictures/{} takes itself in", file));
        std::string svg = fill(from, with);
        --m_depth;
        const std::size_t begin = svg.find('>', svg.find("<svg")) + 1;
        const std::size_t end = svg.rfind("</svg>");
        std::string inside = svg.substr(begin, end - begin);
        const std::string prefix = fmt::format("i{}-", ++m_inclusions);
        for (const std::string mark : {"id=\"", "url(#", "href=\"#"})
            inside = replaceEach(inside, mark, mark + prefix);
        return "<g>" + inside + "</g>";
    }

    const Path& m_folder;
    const Palette& m_palette;
    const std::map<std::string, Variant>& m_variants;
    int m_inclusions = 0;
    int m_depth = 0;
};

}  // namespace

std::map<std::string, Drawing> readDrawings(const Path& content) {
    const Path folder = content / "pictures";
    const Palette palette(content / "palette.json");
    const auto table = recordFrom<Variants>(readJsonFile(folder / "variants.json"), "pictures/variants.json");

    std::map<std::string, Variant> variants;
    for (const auto& [key, row] : table.pictures)
        for (const auto& [name, names] : membersOf(key, table.sets)) {
            Variant variant = row;
            for (const auto& [word, text] : names)
                if (!variant.with.contains(word)) variant.with[word] = text;
            for (const auto& [set, values] : table.sets)
                if (names.contains(set))
                    for (auto& [word, text] : variant.with)
                        text = replaceEach(text, "{" + set + "}", names.at(set));
            variants[name] = variant;
        }

    std::map<std::string, Drawing> drawings;
    const auto isMaterial = [](const std::string& key) { return key[key.rfind('/') + 1] == '_'; };
    Filler filler(folder, palette, variants);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string file = entry.path().lexically_relative(folder).generic_string();
        const std::string key = file.substr(0, file.rfind('.'));
        if (entry.path().extension() == ".svg" && !isMaterial(key) && !variants.contains(key))
            drawings[key].svg = filler.fill(file, {});
    }
    for (const auto& [key, variant] : variants)
        if (!isMaterial(key)) drawings[key].svg = filler.fill(variant.from, variant.with);

    const Json settings = readJsonFile(folder / "pictures.json");
    for (auto& [key, drawing] : drawings)
        for (const auto& [pattern, row] : settings.items())
            if (fitsPattern(key, pattern))
                RecordReader{RecordStyle(), "pictures/pictures.json"}.at(pattern).read(row, drawing.settings);
    return drawings;
}
