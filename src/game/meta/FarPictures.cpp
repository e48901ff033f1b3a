#include "meta/FarPictures.h"

#include "meta/CameraHandler.h"
#include "meta/MetaGame.h"
#include "render/Coarse.h"
#include "render/SpriteRenderer.h"
#include "scene/Scene.h"
#include "ui/PopupsManager.h"

#include <glm/gtc/quaternion.hpp>

namespace {

constexpr Seconds unseen = 3;               // before it rests
constexpr float near = 0.3f, far = 0.45f;  // screens beyond the edge
constexpr float framesAhead = 30;

glm::mat4 toView(const SceneObject& camera) { return glm::mat4_cast(glm::inverse(camera.rotation())); }

}  // namespace

void FarPictures::watch(const SceneObject& places, const PopupsManager& popups) {
    m_places = places;
    m_popups = &popups;
}

void FarPictures::findPages(const SceneObject& camera) {
    constexpr glm::vec2 nowhere(std::numeric_limits<float>::max());
    m_pages.clear();
    const glm::mat4 view = toView(camera);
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

void FarPictures::lookAhead(const Camera& camera) {
    const glm::vec2 at = toView(camera.object()) * glm::vec4(camera.object().position(), 1);
    m_reach = camera.orthographicSize() * glm::vec2(camera.aspect(), 1);
    const glm::vec2 way = at - m_at;
    const bool hasJumped = glm::any(glm::greaterThan(glm::abs(way), m_reach));
    m_soon = hasJumped ? at : at + way * framesAhead;
    m_at = at;
}

bool FarPictures::isWithin(const Page& page, float screens) const {
    const glm::vec2 reach = m_reach * (1 + 2 * screens);
    return glm::all(glm::lessThan(page.low, glm::max(m_at, m_soon) + reach)) &&
           glm::all(glm::greaterThan(page.high, glm::min(m_at, m_soon) - reach));
}

void FarPictures::begin() {
    for (const Page& page : m_pages)
        if (page.picture) page.picture->forgetDrawing();
    m_restsFrom = scene().clock().real() + unseen;
    m_next = 0;
}

void FarPictures::lateFrame() {
    const MetaGame* island = MetaGame::of(scene());
    const CameraHandler* camera = island ? island->camera() : nullptr;
    if (!m_places || !camera || !camera->IsValid()) return;
    lookAhead(*camera->object().get<Camera>());
    const bool playsScene = camera->showsScene();  // which may show any place next
    for (const Page& page : m_pages)
        if (page.picture && (playsScene || isWithin(page, near)) && Coarse::standInFor(*page.picture))
            page.picture->prepare();

    if (playsScene || !m_popups->IsEmpty()) return begin();  // behind a popup nothing is drawn
    if (scene().clock().real() < m_restsFrom) return;
    if (m_next < m_pages.size()) return rest(m_pages[m_next]);
    findPages(camera->object());
    begin();
}

// One at a time, since each takes a while.
void FarPictures::rest(const Page& page) {
    Coarse* const coarse = page.picture ? Coarse::of(*page.picture) : nullptr;
    const bool mayRest = coarse && page.picture->version() && !isWithin(page, far);
    if (mayRest && !coarse->prepare()) return;
    if (mayRest) page.picture->rest();
    ++m_next;
}
