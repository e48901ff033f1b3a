#include "Driver.h"

#include "device/TourFolder.h"
#include "input/BoxCollider.h"
#include "input/Typing.h"
#include "render/Png.h"
#include "render/Visuals.h"
#include "time/Worker.h"
#include "ui/Canvas.h"
#include "ui/HastyTaps.h"
#include "ui/Presses.h"

#include <fmt/format.h>

#include <chrono>
#include <stdexcept>
#include <thread>

void Driver::makeFrame() {
    const auto start = std::chrono::steady_clock::now();
    m_engine.frame(m_frame);
    const std::chrono::duration<Seconds> taken = std::chrono::steady_clock::now() - start;
    m_longestFrame = std::max(m_longestFrame, taken.count());
    if (m_keepsTime) std::this_thread::sleep_until(start + std::chrono::duration<Seconds>(m_frame));
}

void Driver::keepTime() {
    m_keepsTime = true;
    m_engine.worker.neverHoldUp();
}

void Driver::wait(Seconds time) {
    for (Seconds left = time; left > m_frame / 2; left -= m_frame) makeFrame();
}

void Driver::waitFor(std::string_view what, const std::function<bool()>& isSo, Seconds longest) {
    for (Seconds waited = 0; !isSo(); waited += m_frame) {
        if (waited > longest) throw std::runtime_error(fmt::format("waited {} s in vain: {}", longest, what));
        makeFrame();
    }
}

SceneObject& Driver::need(std::string_view object) const {
    if (SceneObject* found = find(object)) return *found;
    throw std::runtime_error(fmt::format("'{}' is not to be seen", object));
}

glm::vec2 Driver::placeOf(const SceneObject& object) const {
    if (const Canvas* canvas = object.getAbove<Canvas>(); canvas && object.isRectangle()) {
        const std::array<glm::vec3, 4> corners = object.worldCorners();
        return canvas->worldToScreen((corners[0] + corners[2]) / 2.f);
    }
    const std::vector<Camera*> cameras = m_engine.scene.getAll<Camera>();
    if (cameras.empty()) throw std::runtime_error(fmt::format("nothing shows '{}'", object.path()));
    return cameras.back()->worldToScreen(object.position());
}

void Driver::press(std::string_view object) {
    const SceneObject* found = pressable(object);
    press(found ? *found : need(object));
}

SceneObject* Driver::pressable(std::string_view object) const {
    if (SceneObject* first = find(object); first && !whatLiesBefore(*first)) return first;
    SceneObject* found = nullptr;
    for (const auto& root : m_engine.scene.roots())
        root->walk(SceneObject::Which::activeOnly, [&](SceneObject& other) {
            if (found || other.name() != object || whatLiesBefore(other)) return !found;
            found = &other;
            return false;
        });
    return found;
}

const SceneObject* Driver::whatLiesBefore(const SceneObject& object) const {
    const SceneObject* hit = Presses::hit(m_engine.scene, placeOf(object)).object;
    return hit && (hit->isBelow(object) || object.isBelow(*hit)) ? nullptr : hit ? hit : &object;
}

void Driver::press(const SceneObject& object) {
    const glm::vec2 at = placeOf(object);
    if (const SceneObject* other = whatLiesBefore(object))
        throw std::runtime_error(fmt::format("'{}' can't be pressed at {:.0f}, {:.0f}: {} lies there",
            object.path(), at.x, at.y, other != &object ? "'" + other->path() + "'" : "nothing"));
    pressAt(at);
}

glm::vec2 Driver::landsAt(const glm::vec2& aim) const {
    return aim + m_hand.beside * m_engine.presses.millimetre();
}

void Driver::pressAt(const glm::vec2& aim) {
    const auto& hasty = m_engine.scene.shared<HastyTaps>();
    while (hasty.drops(m_engine.scene, landsAt(aim), m_hand.finger)) makeFrame();
    tapAt(aim);
}

void Driver::tapAt(const glm::vec2& aim) {
    m_engine.input.press(landsAt(aim), m_hand.finger);
    wait(m_hand.stays);
    m_engine.input.release(m_hand.finger);
    wait(2 * m_frame);
}

void Driver::drag(const glm::vec2& from, const glm::vec2& to, Seconds time) {
    m_engine.input.press(from, m_hand.finger);
    for (Seconds gone = 0; gone < time; gone += m_frame) {
        makeFrame();
        const auto part = static_cast<float>(std::min(gone / time, 1.0));
        m_engine.input.move(glm::mix(from, to, part), m_hand.finger);
    }
    m_engine.input.release(m_hand.finger);
    wait(2 * m_frame);
}

void Driver::pressKey(Key key) {
    const auto& hasty = m_engine.scene.shared<HastyTaps>();
    while ((key == Key::escape || key == Key::back) && hasty.keyIsHasty(m_engine.clock.real())) makeFrame();
    m_engine.input.pressKey(key);
    wait(2 * m_frame);
    m_engine.input.releaseKey(key);
}

void Driver::type(std::string text) {
    strikeKeys(m_engine.input, text);
    wait(2 * m_frame);
}

void Driver::picture(std::string_view name) {
    if (m_pictures.empty()) return;
    std::filesystem::create_directories(m_pictures);
    const std::string file = fmt::format("{:02} {}.png", ++m_pictureNumber, name);
    listTourPicture(m_engine.writable, file);
    if (!replaceFile(m_pictures / file, writePng(m_engine.picture())))
        throw std::runtime_error(fmt::format("{} can't be written", (m_pictures / file).string()));
}
