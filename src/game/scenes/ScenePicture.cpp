#include "scenes/ScenePicture.h"

#include "meta/CameraHandler.h"

namespace {

// How far outside the picture somebody stands when nothing is seen of him any more.
constexpr float beside = 0.6f, below = 1.7f;

struct View {
    glm::vec3 right, up;
    glm::vec2 half;  // half the picture's width and height, in units of the world
};

View viewOf(const CameraHandler& handler) {
    const Camera& camera = handler.object().need<Camera>();
    const glm::quat turned = handler.object().rotation();
    const float height = camera.orthographicSize();
    return {turned * glm::vec3(1, 0, 0), turned * glm::vec3(0, 1, 0), {height * camera.aspect(), height}};
}

}  // namespace

glm::vec3 ScenePicture::middle(float onItsWay) const {
    const glm::vec3 now = m_camera.GetCameraPosition();
    return glm::mix(now, m_goal.value_or(now), onItsWay);
}

bool ScenePicture::flies() const {
    constexpr float there = 0.05f;
    return glm::distance(middle(0), middle(1)) > there;
}

bool ScenePicture::shows(const glm::vec3& place, float onItsWay) const {
    const View view = viewOf(m_camera);
    const glm::vec3 from = place - middle(onItsWay);
    const float right = glm::dot(from, view.right), up = glm::dot(from, view.up);
    return std::abs(right) < view.half.x + beside && up < view.half.y && up > -view.half.y - below;
}

glm::vec3 ScenePicture::sameAtHeight(const glm::vec3& place, float height) const {
    const glm::vec3 away = m_camera.object().rotation() * glm::vec3(0, 0, 1);
    return place + away * ((height - place.y) / away.y);
}

std::vector<glm::vec3> ScenePicture::placesAround() const {
    // `apart` is the distance between two places, `step` their distance from the edge, both as seen on the
    // screen. The ground looks half as deep there, so from bottom to top the places are half as far apart.
    constexpr float apart = 0.6f, step = 0.1f;
    const View view = viewOf(m_camera);
    const glm::vec3 centre = middle(1);
    // The way on the ground that leads one unit up the screen.
    const glm::vec3 away =
        glm::vec3(view.up.x, 0, view.up.z) / (view.up.x * view.up.x + view.up.z * view.up.z);
    const float side = view.half.x + beside + step, top = view.half.y + step,
                bottom = -view.half.y - below - step;
    std::vector<glm::vec3> places;
    for (float at = bottom; at <= top; at += apart / 2)
        for (const float edge : {-side, side}) places.push_back(centre + view.right * edge + away * at);
    for (float at = -side; at <= side; at += apart)
        for (const float edge : {bottom, top}) places.push_back(centre + view.right * at + away * edge);
    return places;
}
