#include "Templates.h"

#include "Drawings.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <cctype>
#include <set>

namespace {

bool isComponent(const std::string& member) {
    return std::isupper(static_cast<unsigned char>(member[0])) != 0;
}

// Members of `over` replace those of `base`, member by member also inside components and rectangles.
void merge(Json& base, const Json& over) {
    if (!base.is_object() || !over.is_object()) {
        base = over;
        return;
    }
    for (const auto& [member, value] : over.items()) {
        if (value.is_null())
            base.erase(member);  // takes away what the base has
        else if (base.contains(member))
            merge(base[member], value);
        else
            base[member] = value;
    }
}

// The member, or an empty value of its kind that outlives the call.
const Json& part(const Json& json, const char* member, const Json& otherwise) {
    const auto found = json.find(member);
    return found == json.end() ? otherwise : *found;
}
const Json noObject = Json::object();
const Json noList = Json::array();

class Flattener {
public:
    Flattener(std::map<std::string, Json> sources, std::map<std::string, std::string, std::less<>> palette)
        : sources_(std::move(sources)), palette_(std::move(palette)) {}

    std::map<std::string, Json> all() {
        std::map<std::string, Json> result;
        for (const auto& [name, source] : sources_) {
            if (name[name.rfind('/') + 1] == '_') continue;
            Json flat = flattened(name);
            strip(flat);
            fillColours(flat, name);
            result["Assets/Bundles/" + name] = std::move(flat);
        }
        return result;
    }

private:
    [[noreturn]] static void fail(const std::string& place, std::string_view problem) {
        throw DataError(fmt::format("templates/{} {}", place, problem));
    }

    const Json& flattened(const std::string& name) {
        if (const auto done = done_.find(name); done != done_.end()) return done->second;
        const auto source = sources_.find(name);
        if (source == sources_.end()) fail(name + ".json", "is extended, but does not exist");
        if (!open_.insert(name).second) fail(name + ".json", "extends itself");
        Json flat = node(source->second, name + ".json");
        open_.erase(name);
        return done_[name] = std::move(flat);
    }

    // One object with all below it.
    Json node(const Json& source, const std::string& place) {
        if (!source.is_object()) fail(place, "has an object that is none");
        Json result = Json::object();
        Json parameters = Json::object();
        if (const auto base = source.find("extends"); base != source.end()) {
            if (!base->is_string()) fail(place, "extends something that is no name");
            const auto name = base->get<std::string>();
            result = flattened(name);
            parameters = result.value("parameters", parameters);
            result.erase("parameters");
            result.erase("abstract");
            if (!source.contains("name")) result["name"] = name.substr(name.rfind('/') + 1);
        }
        for (const auto& [member, value] : source.items()) {
            if (member == "extends" || member == "set" || member == "add" || member == "children") continue;
            if (parameters.contains(member))
                setParameter(result, parameters[member], value, place);
            else if (member == "parameters" || isComponent(member) || member == "rect")
                merge(result[member], value);
            else
                result[member] = value;
        }
        addChildren(result, part(source, "children", noList), place);
        for (const auto& [path, members] : part(source, "set", noObject).items()) {
            Json& object = below(result, path, place);
            for (const auto& [member, value] : members.items()) {
                if (member == "children")
                    addChildren(object, value, place + ": " + path);
                else if (isComponent(member) || member == "rect")
                    merge(object[member], value);
                else if (value.is_null())
                    object.erase(member);
                else
                    object[member] = value;
            }
        }
        for (const auto& [path, children] : part(source, "add", noObject).items())
            addChildren(below(result, path, place), children, place + ": " + path);
        return result;
    }

    void addChildren(Json& object, const Json& children, const std::string& place) {
        if (!children.is_array()) fail(place, "has children that are no list");
        for (const Json& child : children) {
            Json flat = node(child, place);
            strip(flat);
            if (!flat.contains("name")) fail(place, "has a child without a name");
            object["children"].push_back(std::move(flat));
        }
    }

    static void strip(Json& object) { object.erase("parameters"); }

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

    // "path:Component.member", or "path:member" for one of the object's own.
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
        for (const std::string& step : split(text.substr(colon + 1), '.')) at = &(*at)[step];
        *at = value;
    }

    void fillColours(Json& json, const std::string& name) const {
        if (json.is_string()) {
            const auto text = json.get<std::string>();
            if (!text.starts_with('@')) return;
            // "@night.deep/60" is that colour at 60 % strength.
            const std::size_t slash = std::min(text.find('/'), text.size());
            const auto found = palette_.find(text.substr(1, slash - 1));
            if (found == palette_.end())
                fail(name + ".json", fmt::format("names '{}', which is not in the palette", text));
            std::string colour = found->second;
            if (slash < text.size())
                colour += fmt::format("{:02x}", std::stoi(text.substr(slash + 1)) * 255 / 100);
            json = colour;
        } else if (json.is_structured()) {
            for (Json& part : json) fillColours(part, name);
        }
    }

    std::map<std::string, Json> sources_, done_;
    std::map<std::string, std::string, std::less<>> palette_;
    std::set<std::string> open_;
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

std::map<std::string, Json> readTemplates(const Path& content) {
    const Path folder = content / "templates";
    std::map<std::string, Json> sources;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".json" || entry.path().filename() == "families.json") continue;
        const std::string file = entry.path().lexically_relative(folder).generic_string();
        sources[file.substr(0, file.size() - 5)] = readJsonFile(entry.path());
    }
    // A family may stand in any folder; its keys begin there.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().filename() != "families.json") continue;
        const std::string at = entry.path().parent_path().lexically_relative(folder).generic_string();
        const Json table = readJsonFile(entry.path());
        const auto sets =
            recordFrom<FileMap<std::string, FileMap<std::string, FileMap<std::string, std::string>>>>(
                table.value("sets", Json::object()), entry.path().string());
        for (const auto& [key, row] : table.at("templates").items())
            for (const auto& [name, names] : membersOf(key, sets))
                sources[at == "." ? name : at + "/" + name] = replacedIn(row, names);
    }
    return Flattener(std::move(sources), readPalette(content / "palette.json")).all();
}
