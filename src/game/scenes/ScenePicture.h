#pragma once

#include <glm/glm.hpp>

#include <optional>
#include <vector>

class CameraHandler;

// What the player sees of the island in a scene: now, and where the camera is flying to.
class ScenePicture {
public:
    explicit ScenePicture(const CameraHandler& camera) : m_camera(camera) {}
    void fliesTo(const glm::vec3& middle) { m_goal = middle; }
    [[nodiscard]] bool flies() const;

    // Whether any part of a person at `place` is in the picture. `onItsWay`: 0 for the picture now, 1 for the
    // one that the camera is flying to.
    [[nodiscard]] bool shows(const glm::vec3& place, float onItsWay = 0) const;
    // The place at the given height that looks the same on the screen as `place`.
    [[nodiscard]] glm::vec3 sameAtHeight(const glm::vec3& place, float height) const;
    // Places on the ground all round the picture that the camera is flying to. From each, one step
    // leads into it.
    [[nodiscard]] std::vector<glm::vec3> placesAround() const;

private:
    [[nodiscard]] glm::vec3 middle(float onItsWay) const;

    const CameraHandler& m_camera;
    std::optional<glm::vec3> m_goal;  // stays set when the camera has arrived
};
