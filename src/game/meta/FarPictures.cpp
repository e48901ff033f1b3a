#include "meta/FarPictures.h"

#include "packs/AssetStore.h"
#include "render/Camera.h"
#include "render/SpriteRenderer.h"
#include "scene/Scene.h"

#include <glm/gtc/quaternion.hpp>

#include <algorithm>

namespace {

constexpr Seconds lookingAnew = 10;  // things are mended, and people come to live here
constexpr float near = 1.5f, far = 2.5f;  // from the middle of the screen, in halves of it

}  // namespace

void FarPictures::watch(AssetStore& store, const SceneObject& places, const Camera& camera) {
    m_store = &store;
    m_places = &places;
    m_camera = &camera;
}

glm::mat4 FarPictures::toView() const {
    return glm::mat4_cast(glm::inverse(m_camera->object().rotation()));
}

void FarPictures::findPages() {
    m_pages.clear();
    m_found = scene().clock().now();
    const glm::mat4 place = toView();
    std::unordered_map<Texture*, std::size_t> known;
    for (const SpriteRenderer* thing : m_places->getAllBelow<SpriteRenderer>()) {
        const Sprite* sprite = thing->sprite().get();
        const std::shared_ptr<Texture> picture = sprite ? sprite->texture().shared() : nullptr;
        if (!picture) continue;
        const auto [found, isNew] = known.try_emplace(picture.get(), m_pages.size());
        if (isNew) m_pages.push_back({.picture = picture, .shown = {}});
        m_pages[found->second].shown.include(thing->bounds().placed(place));
    }
}

void FarPictures::frame() {
    if (!m_places || !m_camera) return;
    if (m_pages.empty() || scene().clock().now() > m_found + lookingAnew) findPages();

    const glm::vec2 middle = toView() * glm::vec4(m_camera->object().position(), 1);
    const glm::vec2 half = m_camera->orthographicSize() * glm::vec2(m_camera->aspect(), 1);
    const auto isWithin = [&](const Bounds& shown, float reach) {
        const glm::vec2 low = middle - half * reach, high = middle + half * reach;
        return shown.min.x < high.x && shown.max.x > low.x && shown.min.y < high.y && shown.max.y > low.y;
    };
    for (const Page& page : m_pages) {
        const std::shared_ptr<Texture> picture = page.picture.lock();
        if (!picture || !picture->rests()) continue;
        if (isWithin(page.shown, 1))
            picture->wake();  // after a jump
        else if (isWithin(page.shown, near))
            picture->prepare();
    }
    if (m_pages.empty()) return;
    const Page& page = m_pages[m_next++ % m_pages.size()];  // one a frame: each may take a while
    const std::shared_ptr<Texture> picture = page.picture.lock();
    if (!picture || isWithin(page.shown, far)) return;
    m_store->restPicture(picture);
    picture->forgetDrawing();
}
