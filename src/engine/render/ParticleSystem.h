#pragma once

#include "base/Random.h"
#include "data/NamedEnum.h"
#include "render/Renderer.h"
#include "render/Sprite.h"
#include "scene/ComponentType.h"

// A number that is drawn anew for each particle. Templates give 3, or [2, 4] for any number between
// these two.
struct Range {
    float low = 0, high = 0;
    Range() = default;
    Range(float always) : low(always), high(always) {}
    Range(float from, float to) : low(from), high(to) {}
    [[nodiscard]] float draw(LooseRandom& random) const {
        return low == high ? low : random.range(low, high);
    }
};
void readValue(const RecordReader& reader, const Json& json, Range& value);

// Whether a particle points into the direction in which it flies: never, only at its start, or always. Its
// own `turn` is added.
#define POINTINGS(value) value(no, 0) value(start, 1) value(always, 2)
NAMED_ENUM(Pointing, int, POINTINGS)

// Where particles begin and which way they fly, in the plane of the object.
struct EmitterShape {
    bool round = false;  // an ellipse, and particles fly away from its middle; otherwise a box
    glm::vec3 size{0, 0, 0};
    float direction = 90;  // degrees; 90 is up
    float spread = 360;    // degrees, half of them on each side of the direction
    RECORD(EmitterShape, round, size, direction, spread)
};

struct Burst {
    float at = 0;  // seconds after the beginning of each round
    int count = 10;
    RECORD(Burst, at, count)
};

// Several pictures in one, in rows from the top. Each particle shows all of them one after the other over its
// life. With `keeps` it only shows one.
struct PictureSheet {
    int columns = 1, rows = 1;
    bool keeps = false;
    RECORD(PictureSheet, columns, rows, keeps)
};

// The settings of an emitter in a template. The values of a list "over life" are spread evenly from a
// particle's birth to its end.
struct ParticleSettings {
    Asset<Sprite> sprite;
    PictureSheet sheet;
    float delay = 0;
    float duration = 1;
    bool loops = false;
    float rate = 0;       // particles a second
    float rateByWay = 0;  // particles for each unit that the object moves: trails
    std::vector<Burst> bursts;
    int most = 200;  // alive at once
    EmitterShape shape;
    bool even = false;  // a burst spreads its particles evenly; in a round shape all begin on the edge
    Range life = 1, speed = 1, size = 0.2f;  // the size is the width
    Range turn, spin;                        // degrees, degrees a second
    Pointing pointed = Pointing::no;
    Range flip;                   // turns a second about its own axis, as paper does
    float gravity = 0;            // units a second, each second; downwards in the world
    float drag = 0;               // part of the speed that is lost in a second
    std::vector<Colour> colours;  // each particle takes one
    std::vector<Colour> colourOverLife;
    std::vector<float> sizeOverLife;
    bool inWorld = false;  // particles stay behind when the object moves
    RECORD(ParticleSettings, sprite, sheet, delay, duration, loops, rate, rateByWay, bursts, most, shape,
        life, speed, size, turn, spin, even, pointed, flip, gravity, drag, colours, colourOverLife,
        sizeOverLife, inWorld)
};

// Emits and moves particles. It begins whenever its object is switched on, unless `playsAtOnce` is off.
// Random numbers come from the world's LooseRandom, so that a seeded world repeats itself.
class ParticleSystem : public Renderer {
public:
    void play();   // from the beginning
    void stop();   // emits no more; particles in the air live to their end
    void clear();  // removes all particles at once
    [[nodiscard]] bool playing() const { return m_playing || !m_particles.empty(); }
    [[nodiscard]] std::size_t count() const { return m_particles.size(); }
    [[nodiscard]] const ParticleSettings& settings() const { return m_settings; }
    void setSettings(ParticleSettings settings) { m_settings = std::move(settings); }
    void setShapeSize(const glm::vec3& size) { m_settings.shape.size = size; }

    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), field(&ParticleSystem::m_settings, "emitter"),
            field(&ParticleSystem::m_playsAtOnce, "playsAtOnce"));
    }
    static constexpr auto methods() {
        return std::tuple{method("Play", &ParticleSystem::play), method("Stop", &ParticleSystem::stop)};
    }

protected:
    void enable() override;
    void disable() override;
    void frame() override;
    void draw(DrawList& list) override;

private:
    struct Particle {
        glm::vec3 at, velocity;
        float age, life, size, angle, spin, flip;
        int number;
        Colour colour;
    };
    void emit(float seconds);
    // `share` is the particle's direction, from one end of the spread (0) to the other (1).
    void add(const glm::vec3& movedBack, float share);

    ParticleSettings m_settings;
    bool m_playsAtOnce = true;
    bool m_playing = false;
    float m_time = 0;     // since the beginning, delay included
    float m_waiting = 0;  // a part of the next particle that is already due
    int m_count = 0;      // since the beginning
    glm::vec3 m_lastAt{0, 0, 0};
    std::vector<Particle> m_particles;
};

void stopParticles(const SceneObject& object);  // those of the object and of all below it
