/*
 * Keeps particles in a list where they move, age and die, and turns each into one textured quad
 * that faces the camera. A frame first moves and removes the particles that exist and only then
 * emits new ones, so a particle isn't aged in the frame of its birth. Emission compares the times
 * before and after the frame: what falls between them is due, be it steady flow or bursts, while
 * trails follow the way that the object moved. With `inWorld` particles are kept in world space,
 * otherwise in the object's own, and moving, adding, bounds and drawing must all agree on that.
 */
#include "render/ParticleSystem.h"

#include "render/OverLife.h"
#include "scene/Scene.h"

#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>

namespace {

constexpr std::size_t mostEver = 10'000;  // four corners of each must be counted in 16 bits

// Returns how often something happens in [from, to). It happens at the time `at`, and then again every
// `every` seconds; with `every` 0 only once.
int timesWithin(float from, float to, float at, float every) {
    // This also keeps a looping emitter with a duration of 0 from dividing by zero.
    if (every <= 0) return at >= from && at < to;
    // Counts the events strictly before a time, so that neighbouring frames neither miss one nor
    // count it twice. With `at` 0.5 and `every` 2, before(3) is 2 and before(2) is 1: one event,
    // at 2.5, lies in [2, 3).
    const auto before = [&](float time) { return std::max(0.f, std::ceil((time - at) / every)); };
    return static_cast<int>(before(to) - before(from));
}

// The angle between a direction and the world's x axis, in degrees.
float angleOf(const glm::vec3& way) { return glm::degrees(std::atan2(way.y, way.x)); }

}  // namespace

void readValue(const RecordReader& reader, const Json& json, Range& value) {
    if (json.is_number()) {
        value = json.get<float>();
    } else {
        std::array<float, 2> ends{};
        reader.read(json, ends);
        if (ends[0] > ends[1]) reader.wrongKind(json, "a range whose first number is the lower one");
        value = {ends[0], ends[1]};
    }
}

// Particles that are still in the air stay. Setting the time to 0 also makes the next emit()
// measure the object's way afresh.
void ParticleSystem::play() {
    m_playing = true;
    m_time = m_waiting = 0;
    m_count = 0;
    m_lastAt = object().position();
}

void ParticleSystem::stop() { m_playing = false; }

void ParticleSystem::clear() {
    m_playing = false;
    m_particles.clear();
}

void ParticleSystem::enable() {
    Renderer::enable();
    if (m_playsAtOnce) play();
}

void ParticleSystem::disable() {
    clear();
    Renderer::disable();
}

void ParticleSystem::frame() {
    const auto seconds = static_cast<float>(scene().clock().frame());
    const glm::vec3 pull = glm::vec3(0, -m_settings.gravity * seconds, 0);
    // Gravity points down in the world, not in the object's own space.
    const glm::vec3 localPull = m_settings.inWorld ? pull : glm::inverse(object().rotation()) * pull;
    // Without the lower limit a long frame would turn particles round: drag 3 over half a second
    // gives -0.5.
    const float kept = std::max(0.f, 1 - m_settings.drag * seconds);
    for (Particle& particle : m_particles) {
        particle.age += seconds;
        particle.velocity = particle.velocity * kept + localPull;
        particle.at += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.life; });
    if (m_playing) emit(seconds);
}

void ParticleSystem::emit(float seconds) {
    // The way that the object moves is measured from the first call on. Before, the object was only put to
    // its place, which must leave no trail.
    if (m_time == 0) m_lastAt = object().position();
    const float from = m_time - m_settings.delay;
    m_time += seconds;
    const float to = m_time - m_settings.delay;
    // This comes before the return below, so that the way moved during the delay is forgotten and
    // not emitted at once when the delay ends.
    const glm::vec3 way = object().position() - std::exchange(m_lastAt, object().position());
    if (to <= 0) return;

    // The flow ends exactly at the duration, even in the middle of a frame: with duration 1, a
    // frame from 0.9 to 1.1 at rate 50 adds 0.1 * 50 = 5 particles.
    const float end = m_settings.loops ? to : std::min(to, m_settings.duration);
    m_waiting +=
        std::max(0.f, end - std::max(from, 0.f)) * m_settings.rate + glm::length(way) * m_settings.rateByWay;
    // Only whole particles are emitted and the fraction is kept, so that low rates work at any
    // frame rate: 1.25 gives one particle now and leaves 0.25 for later.
    const int flowing = static_cast<int>(m_waiting);
    m_waiting -= static_cast<float>(flowing);
    LooseRandom& random = scene().shared<LooseRandom>();
    for (int i = 0; i < flowing; ++i)  // spread over the way, so that fast objects leave no gaps
        add(way * (static_cast<float>(i) / static_cast<float>(flowing)), random.range(0.f, 1.f));
    // With `even` each particle stays near the middle of its own slice of the spread: the first of
    // four gets a share between 0.0875 and 0.1625.
    for (const Burst& burst : m_settings.bursts)
        for (int times = timesWithin(from, to, burst.at, m_settings.loops ? m_settings.duration : 0);
             times > 0; --times)
            for (int i = 0; i < burst.count; ++i)
                add(glm::vec3(0), m_settings.even ? (static_cast<float>(i) + random.range(0.35f, 0.65f)) /
                                                        static_cast<float>(burst.count)
                                                  : random.range(0.f, 1.f));
    if (!m_settings.loops && to >= m_settings.duration) m_playing = false;
}

void ParticleSystem::add(const glm::vec3& movedBack, float share) {
    // What finds no room is dropped and not made up for later. A negative `most` counts as 0.
    if (m_particles.size() >= std::min(static_cast<std::size_t>(std::max(m_settings.most, 0)), mostEver))
        return;
    LooseRandom& random = scene().shared<LooseRandom>();
    const EmitterShape& shape = m_settings.shape;
    glm::vec3 at{random.range(-0.5f, 0.5f), random.range(-0.5f, 0.5f), random.range(-0.5f, 0.5f)};
    // A direction of 90 with a spread of 60 runs from 60 degrees at share 0 to 120 at share 1.
    const float direction = glm::radians(shape.direction + (share - 0.5f) * shape.spread);
    const glm::vec3 ahead{std::cos(direction), std::sin(direction), 0};
    if (shape.round) {
        // The square root spreads the particles evenly over the area.
        const float distance = 0.5f * (m_settings.even ? 1 : std::sqrt(random.range(0.f, 1.f)));
        at = {ahead.x * distance, ahead.y * distance, at.z};
    }
    // The values in braces are drawn from left to right, so changing their order changes what a
    // seeded world shows. `velocity` holds only the direction until the speed is multiplied in
    // below.
    Particle particle{at * shape.size, ahead, 0, m_settings.life.draw(random), m_settings.size.draw(random),
        m_settings.turn.draw(random), m_settings.spin.draw(random), m_settings.flip.draw(random), m_count++,
        {}};
    // Uses the bare direction, so that a particle with speed 0 still points the right way.
    if (m_settings.pointed == Pointing::start)
        particle.angle += angleOf(glm::mat3(object().worldMatrix()) * ahead);
    particle.velocity *= m_settings.speed.draw(random);
    if (!m_settings.colours.empty())
        particle.colour = m_settings.colours[static_cast<std::size_t>(
            random.range(0, static_cast<int>(m_settings.colours.size())))];
    // The particle leaves the object's space here, once and for all. The 3 x 3 matrix turns and
    // scales the velocity without moving it, and since the size takes the object's scale now,
    // draw() must not apply it again.
    if (m_settings.inWorld) {
        const glm::mat4& place = object().worldMatrix();
        particle.at = glm::vec3(place * glm::vec4(particle.at, 1)) - movedBack;
        particle.velocity = glm::mat3(place) * particle.velocity;
        particle.size *= object().worldScale().x;
    }
    m_particles.push_back(particle);
}

Bounds ParticleSystem::bounds() const {
    Bounds all;
    for (const Particle& particle : m_particles) {
        all.include(particle.at - particle.size);
        all.include(particle.at + particle.size);
    }
    return m_settings.inWorld ? all : all.placed(object().worldMatrix());
}

void ParticleSystem::draw(DrawList& list) {
    const Sprite* sprite = m_settings.sprite.get();
    if (m_particles.empty()) return;
    const glm::mat4 place = m_settings.inWorld ? glm::mat4(1) : object().worldMatrix();
    const float scale = m_settings.inWorld ? 1 : object().worldScale().x;
    const TextureArea area = sprite ? sprite->area() : TextureArea();
    const glm::ivec2 cells = glm::max(glm::ivec2(m_settings.sheet.columns, m_settings.sheet.rows), 1);
    const glm::vec2 cell = (area.max - area.min) / glm::vec2(cells);
    // The size of one cell, not of the whole sheet, gives the proportions: 256 x 128 pixels in 4
    // columns and 1 row make cells of 64 x 128, so `height` is 2.
    const glm::vec2 shown = sprite ? sprite->pixels() / glm::vec2(cells) : glm::vec2(1, 1);
    const float height = shown.y / shown.x;
    const std::span<Vertex> vertices = list.room(m_particles.size() * 4);
    for (std::size_t i = 0; i < m_particles.size(); ++i) {
        const Particle& particle = m_particles[i];
        const float part = particle.age / particle.life;
        const float half = 0.5f * scale * particle.size * along(m_settings.sizeOverLife, part);
        const VertexColour colour =
            vertexColour(particle.colour * along(m_settings.colourOverLife, part, Colour(), mix));
        float angle = particle.angle;
        if (m_settings.pointed == Pointing::always) angle += angleOf(glm::mat3(place) * particle.velocity);
        const glm::vec2 way{std::cos(glm::radians(angle)), std::sin(glm::radians(angle))};
        // Flipping narrows the width by a cosine. With half a turn a second the particle is seen
        // from its edge after 0.5 seconds and mirrored after 1.
        const float flipped = std::cos(glm::radians(360 * particle.flip * particle.age));
        const glm::vec3 x = (list.right() * way.x + list.up() * way.y) * (half * flipped);
        const glm::vec3 y = (list.up() * way.x - list.right() * way.y) * (half * height);
        const glm::vec3 at = place * glm::vec4(particle.at, 1);
        const int pictures = cells.x * cells.y;
        // With `keeps` the pictures are dealt out in turn by the particle's number. Otherwise the
        // age selects one, and the limit keeps the index inside the sheet.
        const int picture =
            m_settings.sheet.keeps
                ? particle.number % pictures
                : std::min(static_cast<int>(part * static_cast<float>(pictures)), pictures - 1);
        // Rows count from the top but the area starts at the bottom, so the row is turned over: in
        // a sheet of 4 x 2, picture 5 lies in column 1 of the lower row.
        const glm::vec2 low = area.min + cell * glm::vec2(picture % cells.x, cells.y - 1 - picture / cells.x);
        const glm::vec2 high = low + cell;
        vertices[i * 4] = {at - x - y, {}, low, {}, colour};
        vertices[i * 4 + 1] = {at - x + y, {}, {low.x, high.y}, {}, colour};
        vertices[i * 4 + 2] = {at + x + y, {}, high, {}, colour};
        vertices[i * 4 + 3] = {at + x - y, {}, {high.x, low.y}, {}, colour};
    }
    list.add(look(sprite ? sprite->texture().get() : nullptr), quadTriangles(m_particles.size()));
}

void stopParticles(const SceneObject& object) {
    for (ParticleSystem* system : object.getAllBelow<ParticleSystem>()) system->stop();
}
