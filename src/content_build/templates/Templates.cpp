#include "templates/Templates.h"

#include "common/Sources.h"
#include "pictures/Palette.h"
#include "text/Text.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <cctype>
#include <set>

namespace {

bool isComponent(const std::string& member) {
    return std::isupper(static_cast<unsigned char>(member[0])) != 0;
}

// Replaces members of `base` by those of `over`. In components and rectangles this is done for each
// member, too.
void merge(Json& base, const Json& over) {
    if (!base.is_object() || !over.is_object()) {
        base = over;
        return;
    }
    for (const auto& [member, value] : over.items()) {
        if (value.is_null())
            base.erase(member);  // null removes the member
        else if (base.contains(member))
            merge(base[member], value);
        else
            base[member] = value;
    }
}

// The member, or `otherwise` if there is none. `otherwise` has to live longer than the result.
const Json& part(const Json& json, const char* member, const Json& otherwise) {
    const auto found = json.find(member);
    return found == json.end() ? otherwise : *found;
}
const Json noObject = Json::object();
const Json noList = Json::array();

// Gathers what is wrong with the templates, so that one build names all of it. A mistake in what many of them
// extend is named once.
class Mistakes {
public:
    template <class Work>
    void during(const Work& work) {
        try {
            work();
        } catch (const DataError& mistake) {
            m_all.insert(mistake.what());
        }
    }
    void throwIfAny() const {
        if (!m_all.empty()) throw DataError(fmt::format("wrong templates:\n{}", fmt::join(m_all, "\n")));
    }

private:
    std::set<std::string> m_all;
};

class Flattener {
public:
    Flattener(std::map<std::string, Json> sources, Palette palette)
        : m_sources(std::move(sources)), m_palette(std::move(palette)) {}

    std::map<std::string, Json> all() {
        std::map<std::string, Json> result;
        Mistakes mistakes;
        for (const auto& [name, source] : m_sources) {
            if (name[name.rfind('/') + 1] == '_') continue;
            m_open.clear();  // a mistake leaves names there
            mistakes.during([&] {
                Json flat = flattened(name);
                dropParameters(flat);
                result[(name.starts_with("Assets/") ? "" : "Assets/Bundles/") + name] = std::move(flat);
            });
        }
        mistakes.throwIfAny();
        return result;
    }

private:
    [[noreturn]] static void fail(const std::string& place, std::string_view problem) {
        throw DataError(fmt::format("templates/{} {}", place, problem));
    }

    const Json& flattened(const std::string& name) {
        if (const auto done = m_done.find(name); done != m_done.end()) return done->second;
        const auto source = m_sources.find(name);
        if (source == m_sources.end()) fail(name + ".json", "is extended, but does not exist");
        if (!m_open.insert(name).second) fail(name + ".json", "extends itself");
        m_palette.fill(source->second, "templates/" + name + ".json");
        Json flat = node(source->second, name + ".json");
        m_open.erase(name);
        return m_done[name] = std::move(flat);
    }

    // Puts an object together from all that it extends, with its children.
    Json node(const Json& source, const std::string& place) {
        if (!source.is_object()) fail(place, "is no object");
        Json object = Json::object();
        if (const auto base = source.find("extends"); base != source.end()) {
            if (!base->is_string()) fail(place, "extends something that is no name");
            const auto name = base->get<std::string>();
            object = flattened(name);
            object["name"] = name.substr(name.find_first_not_of("/_", name.rfind('/') + 1));
        }
        apply(object, source, place);
        return object;
    }

    // Changes an object as a source says.
    void apply(Json& object, const Json& source, const std::string& place) {
        const Json parameters = object.value("parameters", noObject);
        for (const auto& [member, value] : source.items()) {
            if (member == "extends" || member == "set" || member == "add" || member == "children") continue;
            if (parameters.contains(member))
                setParameter(object, parameters[member], value, place);
            else if (value.is_null())
                object.erase(member);
            else if (member == "parameters" || member == "rect" || isComponent(member))
                merge(object[member], value);
            else
                object[member] = value;
        }
        addChildren(object, part(source, "children", noList), place);
        for (const auto& [path, members] : part(source, "set", noObject).items()) {
            if (members.contains("extends")) fail(inside(place, path), "is there already and can't extend");
            apply(below(object, path, place), members, inside(place, path));
        }
        for (const auto& [path, children] : part(source, "add", noObject).items())
            addChildren(below(object, path, place), children, inside(place, path));
    }

    void addChildren(Json& object, const Json& children, const std::string& place) {
        if (!children.is_array()) fail(place, "has children that are no list");
        for (const Json& child : children) {
            const bool named = child.is_object() && child.contains("name") && child["name"].is_string();
            Json flat = node(child, inside(place, named ? child["name"].get<std::string>() : "?"));
            if (!flat.contains("name")) fail(place, "has a child without a name");
            object["children"].push_back(std::move(flat));
        }
    }

    static std::string inside(const std::string& place, const std::string& object) {
        return place + (place.ends_with(".json") ? ": " : "/") + object;
    }

    // Removes the parameters of an object and of all below it, after they have been used.
    static void dropParameters(Json& object) {
        object.erase("parameters");
        if (const auto children = object.find("children"); children != object.end())
            for (Json& child : *children) dropParameters(child);
    }

    static Json& below(Json& object, const std::string& path, const std::string& place) {
        Json* at = &object;
        for (const std::string& step : split(path, '/')) {
            if (step.empty() || step == ".") continue;
            Json* found = nullptr;
            if (at->contains("children"))
                for (Json& child : (*at)["children"])
                    if (!found && child.value("name", "") == step) found = &child;
            if (!found) fail(place, fmt::format("names '{}', but there is no '{}'", path, step));
            at = found;
        }
        return *at;
    }

    // Sets the member that a parameter stands for. The target is "path:Component.member", "path:member" for a
    // member of the object itself, or "path:parameter" for a parameter of the object there.
    void setParameter(Json& object, const Json& target, const Json& value, const std::string& place) {
        if (target.is_array()) {
            for (const Json& each : target) setParameter(object, each, value, place);
            return;
        }
        const auto text = target.get<std::string>();
        const std::size_t colon = text.find(':');
        if (colon == text.npos)
            fail(place, fmt::format("has the parameter '{}', which is no path:Component.member", text));
        Json* at = &below(object, text.substr(0, colon), place);
        const Json offered = at->value("parameters", noObject);
        if (const auto further = offered.find(text.substr(colon + 1)); further != offered.end())
            return setParameter(*at, *further, value, place);
        for (const std::string& step : split(text.substr(colon + 1), '.')) at = &(*at)[step];
        *at = value;
    }

    std::map<std::string, Json> m_sources, m_done;
    Palette m_palette;
    std::set<std::string> m_open;
};

Json replacedIn(const Json& json, const FileMap<std::string, std::string>& names) {
    if (json.is_string()) {
        std::string text = json.get<std::string>();
        for (const auto& [name, value] : names) text = replaceEach(text, "{" + name + "}", value);
        return text;
    }
    Json result = json;
    if (json.is_array()) {
        for (Json& part : result) part = replacedIn(part, names);
    } else if (json.is_object()) {
        result = Json::object();
        for (const auto& [member, value] : json.items())
            result[replacedIn(member, names).get<std::string>()] = replacedIn(value, names);
    }
    return result;
}

}  // namespace

std::map<std::string, Json> readTemplates(const Path& content, std::map<std::string, Json> sources) {
    const Path folder = content / "templates";
    Mistakes mistakes;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!isContent(entry, ".json") || entry.path().filename() == "families.json") continue;
        const std::string file = entry.path().lexically_relative(folder).generic_string();
        mistakes.during([&] { sources[file.substr(0, file.size() - 5)] = readJsonFile(entry.path()); });
    }
    // Any folder may have a file families.json, which makes several similar templates from one row. Their
    // keys begin with that folder.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().filename() != "families.json") continue;
        const std::string at = entry.path().parent_path().lexically_relative(folder).generic_string();
        mistakes.during([&] {
            const Json table = readJsonFile(entry.path());
            const auto sets =
                recordFrom<FileMap<std::string, FileMap<std::string, FileMap<std::string, std::string>>>>(
                    table.value("sets", Json::object()), entry.path().string());
            for (const auto& [key, row] : table.at("templates").items())
                for (const auto& [name, names] : membersOf(key, sets))
                    sources[at == "." ? name : at + "/" + name] = replacedIn(row, names);
        });
    }
    mistakes.throwIfAny();  // else all that extends an unreadable file would be named, too
    return Flattener(std::move(sources), Palette(content / "palette.json")).all();
}
