#pragma once

#include "scene/SceneObject.h"

// A tree of objects as content describes it (a prefab). It never wakes; copies of it live in a Scene.
//
// All members of its JSON are optional. Lower-case members describe the object. Members that begin with a
// capital, or are named like a component, are components. Their value is the component's settings, or a list
// of settings for several components of this kind.
//
//     { "name": "Title", "active": true, "tag": "", "layer": 0,
//       "at": [0, 0, 0], "turn": [0, 0, 0], "scale": 1,
//       "rect": { "anchors": [0, 1, 1, 1], "pivot": [0.5, 1], "at": [0, -20], "size": [0, 90] },
//       "Text": { "text": "Leave the level?", "size": 48, "enabled": true },
//       "children": [ ... ] }
//
class Template : public AssetBase {
public:
    explicit Template(std::unique_ptr<SceneObject> root);
    ~Template() override;

    // `name` becomes the root's name and is used in messages. Throws DataError, which names file, object
    // and member.
    static std::shared_ptr<Template> read(
        const Json& json, std::string_view name, const ComponentTypes& types, AssetSource* assets);

    [[nodiscard]] SceneObject& root() const { return *m_root; }
    template <class T>
    [[nodiscard]] T* get() const {  // for pictures and settings that are read off a template
        return m_root->getBelow<T>();
    }

private:
    std::unique_ptr<SceneObject> m_root;
};
