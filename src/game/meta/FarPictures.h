#pragma once

#include "render/Mesh.h"
#include "scene/ComponentType.h"

class AssetStore;
class Camera;
class Texture;

// Pictures of places that are far from what one sees give back their room on the card, and are read again while the viewer
// comes near.
class FarPictures : public Component {
public:
    void watch(AssetStore& store, const SceneObject& places, const Camera& camera);
    static constexpr auto record() { return fields(); }

protected:
    void frame() override;

private:
    struct Page {
        std::weak_ptr<Texture> picture;
        Bounds shown;  // where, as the viewer's right, up and away
    };
    void findPages();
    [[nodiscard]] glm::mat4 toView() const;  // the viewer never turns

    AssetStore* m_store = nullptr;
    Ref<const SceneObject> m_places;
    Ref<const Camera> m_camera;
    std::vector<Page> m_pages;
    std::size_t m_next = 0;
    Seconds m_found = 0;
};
