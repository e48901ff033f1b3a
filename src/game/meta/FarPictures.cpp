#include "meta/FarPictures.h"

#include "render/Camera.h"
#include "render/SpriteRenderer.h"
#include "scene/Scene.h"
#include "ui/PopupsManager.h"

#include <glm/gtc/quaternion.hpp>

namespace {

constexpr Seconds findingAgain = 10;  // things are mended, and people come to live here
constexpr float seen = 1, near = 1.4f, far = 1.8f;  // from the middle of the screen, in halves of it

glm::mat4 toView(const Camera& camera) {
    return glm::mat4_cast(glm::inverse(camera.object().rotation()));
}

}  // namespace

void FarPictures::watch(const SceneObject& places, const Camera& camera, const PopupsManager& popups) {
    m_places = places;
    m_camera = camera;
    m_popups = &popups;
}

void FarPictures::findPages() {
    m_findAgainAt = scene().clock().real() + findingAgain;
    std::erase_if(m_pages, [](const Page& page) { return !page.picture; });
    constexpr glm::vec2 nowhere(std::numeric_limits<float>::max());
    for (Page& page : m_pages) page.low = nowhere, page.high = -nowhere;
    const glm::mat4 view = toView(*m_camera);
    for (const SpriteRenderer* thing : m_places->getAllBelow<SpriteRenderer>()) {
        if (!thing->sprite() || !thing->sprite()->texture()) continue;
        const Asset<Texture>& picture = thing->sprite()->texture();
        auto page = std::ranges::find(m_pages, picture, &Page::picture);
        if (page == m_pages.end()) page = m_pages.insert(page, {picture, nowhere, -nowhere});
        const Bounds shown = thing->bounds().placed(view);
        page->low = glm::min(page->low, glm::vec2(shown.min));
        page->high = glm::max(page->high, glm::vec2(shown.max));
    }
}

bool FarPictures::isWithin(const Page& page, float reach) const {
    const glm::vec2 middle = toView(*m_camera) * glm::vec4(m_camera->object().position(), 1);
    const glm::vec2 way = reach * m_camera->orthographicSize() * glm::vec2(m_camera->aspect(), 1);
    return glm::all(glm::lessThan(page.low, middle + way)) && glm::all(glm::greaterThan(page.high, middle - way));
}

void FarPictures::lateFrame() {
    if (!m_places || !m_camera) return;
    const bool isAnotherIsland = !m_pages.empty() && !m_pages.front().picture;
    if (isAnotherIsland || scene().clock().real() >= m_findAgainAt) findPages();
    wake();
    rest();
}

void FarPictures::wake() {
    const bool shownAgain = std::exchange(m_shownAgain, false);
    for (const Page& page : m_pages) {
        if (!page.rests || !page.picture) continue;
        if (isWithin(page, near))
            page.picture->prepare();
        else if (shownAgain)
            page.picture->rest();  // what is shown again has begun to read it
    }
    for (Page& page : m_pages) {
        if (!page.rests || !page.picture || !isWithin(page, near)) continue;
        page.rests = false;
        if (isWithin(page, seen)) std::ignore = page.picture->size();  // the viewer has jumped here: it can't wait
    }
}

// One at a time, since each takes a while. Behind a popup nothing is drawn, so that nobody knows who needs what.
void FarPictures::rest() {
    if (m_pages.empty() || !m_popups->IsEmpty()) {
        m_watched = false;
        return;
    }
    Page& page = m_pages[m_next % m_pages.size()];
    const bool mayRest = page.picture && !page.rests && !isWithin(page, far);
    if (mayRest && !std::exchange(m_watched, true)) return page.picture->forgetDrawing();
    if (mayRest) page.rests = page.picture->rest();
    m_watched = false;
    ++m_next;
}
