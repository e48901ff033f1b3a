#include "scenes/CameraActions.h"

#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "scenes/CinemaPlayer.h"

namespace {

glm::vec3 onGround(const glm::vec3& point) { return {point.x, 0, point.z}; }

// The part of the island that a point belongs to: the nearest of those in which it lies, else the first.
const CircleCameraLimit* partOf(const std::vector<CircleCameraLimit>& parts, const glm::vec3& point) {
    if (parts.empty()) return nullptr;
    const CircleCameraLimit* best = &parts.front();
    for (const CircleCameraLimit& part : parts) {
        const float distance = glm::distance(part.center, point);
        if (distance < part.radius && distance < glm::distance(best->center, point)) best = &part;
    }
    return best;
}

}  // namespace

void CameraMove::flyTo(const glm::vec3& target, Seconds time) {
    if (CameraHandler* camera = island().camera()) {
        camera->MoveToTarget(target, time);
        if (ScenePicture* picture = m_player.picture())
            picture->fliesTo(camera->checkCameraLimit(false, target));
    }
    completeAfter(time);
}

std::optional<glm::vec3> CameraAction::target() const {
    const MetagameItem* item = island().GetMetagameItem(Cfg.MetagameItemId);
    if (!item) return std::nullopt;
    return onGround(item->object().position()) + glm::vec3(Cfg.MoveToPos.x, 0, Cfg.MoveToPos.y);
}

void CameraAction::doWork() {
    const std::optional<glm::vec3> there = target();
    CameraHandler* const camera = island().camera();
    if (!there || !camera) return complete();
    const CircleCameraLimit* part = partOf(camera->cameraLimits(), *there);
    if (part && glm::distance(camera->GetCameraPosition(), part->center) > part->radius) return doSkip();
    flyTo(*there, Cfg.Speed);
}

void CameraAction::doSkip() {
    const std::optional<glm::vec3> there = target();
    if (there) flyTo(*there, 0);
    complete();
}

// The camera looks down, so it aims at the ground that is seen behind the character: then he stands in
// the middle.
std::optional<glm::vec3> CameraCharacterAction::target() const {
    const MetaCharacterController* character = island().people().GetOrCreateCharacter(Cfg.CharacterName);
    if (!character) return std::nullopt;
    const Bounds body = CalculateBBox(character->object());
    if (body.empty()) return onGround(character->object().position());
    const float behind = glm::length(body.size() / 2.f) / 2;
    return onGround(body.centre()) + glm::vec3(behind, 0, behind);
}

void CameraCharacterAction::doWork() {
    const std::optional<glm::vec3> there = target();
    CameraHandler* const camera = island().camera();
    if (!there || !camera) return complete();
    flyTo(*there, Cfg.Speed);
}

void CameraCharacterAction::doSkip() {
    const std::optional<glm::vec3> there = target();
    if (there) flyTo(*there, 0);
    complete();
}

void CameraJumpAction::doWork() { flyTo({Cfg.x, 0, Cfg.y}, 0); }
