#pragma once

#include "scene/Asset.h"
#include "scene/Component.h"

#include <glm/vec2.hpp>

#include <vector>

class Camera;
class PopupsManager;
class Texture;

// Pictures of places that are far from what one sees give back their room, and are read again before one comes there.
class FarPictures : public Component {
public:
    void watch(const SceneObject& places, const Camera& camera, const PopupsManager& popups);

protected:
    void enable() override { m_shownAgain = true; }
    void lateFrame() override;

private:
    struct Page {
        Asset<Texture> picture;
        glm::vec2 low, high;  // around all that is drawn with it, as the viewer's right and up: he never turns
        bool rests = false;
    };
    void findPages();
    [[nodiscard]] bool isWithin(const Page& page, float reach) const;
    void wake();
    void rest();

    Ref<const SceneObject> m_places;
    Ref<const Camera> m_camera;
    const PopupsManager* m_popups = nullptr;
    std::vector<Page> m_pages;
    double m_findAgainAt = 0;
    std::size_t m_next = 0;  // of those that may rest
    bool m_watched = false;  // whether it was drawn in the last frame
    bool m_shownAgain = false;
};
