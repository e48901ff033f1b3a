#include "scene/Template.h"

#include <fmt/format.h>

#include <cctype>

namespace {

struct RectangleSettings {
    std::array<float, 4> anchors{0.5f, 0.5f, 0.5f, 0.5f};  // left, bottom, right, top
    glm::vec2 pivot{0.5f, 0.5f};
    glm::vec2 at{0, 0};
    glm::vec2 size{100, 100};
    RECORD(RectangleSettings, anchors, pivot, at, size)
};

struct ObjectSettings {
    std::string name;
    std::string tag;
    bool active = true;
    int layer = 0;
    glm::vec3 at{0, 0, 0};
    glm::vec3 turn{0, 0, 0};
    glm::vec3 scale{1, 1, 1};
    std::optional<RectangleSettings> rect;
    RECORD(ObjectSettings, name, tag, active, layer, at, turn, scale, rect)
};

struct PendingSettings {
    Component* component;
    const Json* settings;
    std::string place;
};

class TemplateReader {
public:
    TemplateReader(std::string_view name, const ComponentTypes& types, AssetSource* assets)
        : m_name(name), m_types(types), m_assets(assets) {}

    void readObject(const Json& json, SceneObject& object) {
        const std::string place = fmt::format("{}: {}", m_name, object.path());
        const auto settings = recordFrom<ObjectSettings>(json, place);
        object.setTag(settings.tag);
        object.setLayer(settings.layer);
        object.setActive(settings.active);
        if (settings.rect) {
            const auto& [anchors, pivot, at, size] = *settings.rect;
            object.makeRectangle();
            object.setAnchors({{anchors[0], anchors[1]}, {anchors[2], anchors[3]}});
            object.setPivot(pivot);
            object.setLocalPosition(settings.at);
            object.setAnchoredPosition(at);
            object.setSizeDelta(size);
        } else {
            object.setLocalPosition(settings.at);
        }
        object.setLocalAngles(settings.turn);
        object.setLocalScale(settings.scale);
        for (const auto& [member, value] : json.items())
            if (std::isupper(static_cast<unsigned char>(member[0])) || m_types.find(member))
                addComponents(object, member, value, place);
            else if (member == "children")
                readChildren(object, value, place);
            else if (!detail::hasOwnField<ObjectSettings>(member))
                throw DataError(fmt::format("{} has the unknown member '{}'", place, member));
    }

    // Reads the settings of all components. These may refer to any object or component, so all of them
    // must have been made before.
    void readSettings() {
        for (const auto& [component, settings, place] : m_pending) {
            const TemplateContext context(m_assets, &component->object());
            const RecordStyle style{.knownOnly = true, .context = &context};
            const RecordReader reader{style, place};
            const auto enabled = settings->find("enabled");  // every component has this setting
            if (enabled == settings->end()) {
                component->type().readSettings(*settings, reader, *component);
            } else {
                Json own = *settings;
                own.erase("enabled");
                component->type().readSettings(own, reader, *component);
                bool on = true;
                reader.at("enabled").read(*enabled, on);
                component->setEnabled(on);
            }
        }
    }

private:
    void readChildren(SceneObject& object, const Json& children, const std::string& place) {
        if (!children.is_array()) throw DataError(fmt::format("{}: children is no list", place));
        for (std::size_t i = 0; i < children.size(); ++i) {
            const auto name = children[i].find("name");
            if (name == children[i].end() || !name->is_string())
                throw DataError(fmt::format("{}: children[{}] has no name", place, i));
            readObject(children[i], object.addChild(name->get<std::string>()));
        }
    }

    void addComponents(
        SceneObject& object, const std::string& type, const Json& settings, const std::string& place) {
        const ComponentType* known = m_types.find(type);
        if (!known) throw DataError(fmt::format("{} has the unknown component '{}'", place, type));
        const auto add = [&](const Json& each) {
            if (!each.is_object())
                throw DataError(fmt::format("{}: the settings of {} are no object", place, type));
            m_pending.push_back({&object.add(*known), &each, fmt::format("{}, {}", place, type)});
        };
        if (settings.is_array())
            std::ranges::for_each(settings, add);
        else
            add(settings);
    }

    std::string_view m_name;
    const ComponentTypes& m_types;
    AssetSource* m_assets;
    std::vector<PendingSettings> m_pending;
};

}  // namespace

Template::Template(std::unique_ptr<SceneObject> root) : m_root(std::move(root)) {}
Template::~Template() = default;

std::shared_ptr<Template> Template::read(
    const Json& json, std::string_view name, const ComponentTypes& types, AssetSource* assets) {
    auto root = std::make_unique<SceneObject>(std::string(name.substr(name.rfind('/') + 1)));
    TemplateReader reader(name, types, assets);
    reader.readObject(json, *root);
    reader.readSettings();
    auto result = std::make_shared<Template>(std::move(root));
    result->setKey(std::string(name));
    return result;
}
