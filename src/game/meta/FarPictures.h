#pragma once

#include "scene/Asset.h"
#include "scene/Component.h"

#include <glm/vec2.hpp>

#include <vector>

class Camera;
class PopupsManager;
class Texture;

// Pictures of places that nobody has seen for some seconds rest, and are read again before one comes there. Who is faster
// sees coarse ones for a moment.
class FarPictures : public Component {
public:
    void watch(const SceneObject& places, const PopupsManager& popups);

protected:
    void enable() override { begin(); }
    void lateFrame() override;

private:
    // Places as the viewer's right and up: he never turns.
    struct Page {
        Asset<Texture> picture;
        glm::vec2 low, high;  // around all that is drawn with it
    };
    void begin();  // to watch which are drawn
    void findPages(const SceneObject& camera);
    void rest(const Page& page);
    void lookAhead(const Camera& camera);
    [[nodiscard]] bool isWithin(const Page& page, float screens) const;

    Ref<const SceneObject> m_places;
    const PopupsManager* m_popups = nullptr;
    std::vector<Page> m_pages;
    glm::vec2 m_at{0, 0}, m_reach{0, 0};  // the middle of what is seen, and half of its size
    glm::vec2 m_soon{0, 0};               // where the middle is in a moment, as fast as it moves
    double m_restsFrom = 0;               // what wasn't drawn until then
    std::size_t m_next = 0;               // of those that may rest
};
