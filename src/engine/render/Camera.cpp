/*
 * Converts between the world and the screen for a camera without perspective, and lists the camera
 * in Visuals while it is enabled. size and middle describe its part of the screen in points, and
 * the conversions build on them, with z as the distance along the view.
 */
#include "render/Camera.h"

#include "render/Visuals.h"
#include "scene/Scene.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>

namespace {
constexpr float farthest = 1000;  // things behind the camera or farther away aren't drawn
}

void Camera::enable() { scene().shared<Visuals>().m_cameras.push_back(this); }
void Camera::disable() { std::erase(scene().shared<Visuals>().m_cameras, this); }

glm::vec2 Camera::size() const {
    const glm::vec2 screen = scene().shared<Visuals>().screen;
    // At least 1 point each way, so that aspect and screenToWorld don't divide by zero on an empty
    // screen.
    return glm::max(screen * (m_part.high - m_part.low), 1.f);
}

glm::vec2 Camera::middle() const {
    const glm::vec2 screen = glm::max(scene().shared<Visuals>().screen, glm::ivec2(1, 1));
    return screen * (m_part.low + m_part.high) * 0.5f;
}

bool Camera::reaches(const glm::vec2& screen) const {
    const glm::vec2 away = glm::abs(screen - middle()) * 2.f, size = this->size();
    return fillsScreen() || (away.x <= size.x && away.y <= size.y);
}

float Camera::aspect() const { return size().x / size().y; }

glm::mat4 Camera::worldToClip() const {
    const glm::mat3 turn = glm::mat3_cast(object().rotation());
    // The scale of the camera's object is left out: it doesn't change what the camera sees.
    const glm::mat4 toCamera = glm::translate(glm::mat4(glm::transpose(turn)), -object().position());
    const float height = m_orthographicSize, width = height * aspect();
    return glm::orthoLH(-width, width, -height, height, 0.f, farthest) * toCamera;
}

glm::vec3 Camera::worldToScreen(const glm::vec3& world) const {
    const glm::vec3 seen = glm::inverse(object().rotation()) * (world - object().position());
    // The factor is points per unit of the world: a height of 600 points and an orthographic size
    // of 5 give 600 / 10 = 60.
    return {glm::vec2(seen) * (size().y / (2 * m_orthographicSize)) + middle(), seen.z};
}

glm::vec3 Camera::screenToWorld(const glm::vec3& screen) const {
    const glm::vec2 seen = (glm::vec2(screen) - middle()) * (2 * m_orthographicSize / size().y);
    return object().position() + object().rotation() * glm::vec3(seen, screen.z);
}

Camera::Ray Camera::screenRay(const glm::vec2& screen) const {
    return {screenToWorld({screen, 0}), object().rotation() * glm::vec3(0, 0, 1)};
}

glm::vec3 Camera::Ray::onGround(float height) const {
    // A nearly level ray has no usable meeting point, so its start is returned. From y = 10 with
    // along.y = -0.5, height 0 is reached after 20 times `along`.
    return std::abs(along.y) < 1e-6f ? from : from + along * ((height - from.y) / along.y);
}
