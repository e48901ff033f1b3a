#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <array>
#include <cstdint>
#include <memory>

// Where a rectangle sits in its parent: anchors are parts (0..1) of the parent's size, y up.
struct Anchors {
    glm::vec2 min{0.5f, 0.5f};
    glm::vec2 max{0.5f, 0.5f};
    friend bool operator==(const Anchors&, const Anchors&) = default;
};

// A place in the world (a transform): position, turn and scale relative to a parent, or a rectangle laid out
// in it.
//
// The space is left-handed with y up; smaller z is nearer to a viewer who looks along z. All positions are
// always up to date: after something has moved, the new places of all things below it can be read at once.
class Placed {
public:
    [[nodiscard]] glm::vec3 localPosition() const;
    [[nodiscard]] glm::quat localRotation() const { return m_rotation; }
    [[nodiscard]] glm::vec3 localAngles() const;  // degrees; turned about z, then x, then y
    [[nodiscard]] glm::vec3 localScale() const { return m_scale; }
    void setLocalPosition(const glm::vec3& position);
    void setLocalRotation(const glm::quat& rotation);
    void setLocalAngles(const glm::vec3& degrees);
    void setLocalScale(const glm::vec3& scale);

    [[nodiscard]] glm::vec3 position() const;
    [[nodiscard]] glm::quat rotation() const;
    [[nodiscard]] glm::vec3 angles() const;
    [[nodiscard]] glm::vec3 worldScale() const;
    [[nodiscard]] const glm::mat4& worldMatrix() const { return world().matrix; }
    // A number that changes whenever the object's place in the world does. Whoever has calculated something
    // from that place can keep the result until the number changes.
    [[nodiscard]] std::uint64_t placeNumber() const { return world().stamp; }
    [[nodiscard]] glm::vec3 toWorld(const glm::vec3& local) const;
    [[nodiscard]] glm::vec3 toLocal(const glm::vec3& world) const;
    void setPosition(const glm::vec3& world);
    void setRotation(const glm::quat& world);
    void setAngles(const glm::vec3& degrees);

    // Rectangles. Position, turn and scale refer to the pivot.
    [[nodiscard]] bool isRectangle() const { return m_rectangle != nullptr; }
    void makeRectangle();
    [[nodiscard]] bool liesOnRectangle() const { return world().onRectangle; }  // is one, or is below one
    [[nodiscard]] Anchors anchors() const;
    [[nodiscard]] glm::vec2 pivot() const;
    [[nodiscard]] glm::vec2 anchoredPosition() const;  // the pivot's place, measured from the anchors
    // How much larger the rectangle is than the area between its anchors.
    [[nodiscard]] glm::vec2 sizeDelta() const;
    [[nodiscard]] glm::vec2 size() const { return world().size; }
    // The lower left corner, measured from the pivot in the rectangle's own units.
    [[nodiscard]] glm::vec2 lowerLeft() const { return -pivot() * size(); }
    void setAnchors(const Anchors& anchors);
    void setPivot(const glm::vec2& pivot);
    void setAnchoredPosition(const glm::vec2& position);
    void setSizeDelta(const glm::vec2& delta);
    void setSize(const glm::vec2& size);  // keeps the anchors
    // The rectangle's corners: lower left, upper left, upper right, lower right.
    [[nodiscard]] std::array<glm::vec3, 4> worldCorners() const;

protected:
    Placed() = default;
    Placed(const Placed&) = delete;
    Placed& operator=(const Placed&) = delete;
    ~Placed() = default;

    void copyPlace(const Placed& other);
    void setPlaceParent(const Placed* parent, bool keepWorldPlace);

private:
    struct Rectangle {
        Anchors anchors;
        glm::vec2 pivot{0.5f, 0.5f};
        glm::vec2 anchored{0, 0};
        glm::vec2 sizeDelta{100, 100};
    };
    struct World {
        glm::mat4 matrix{1};
        glm::quat rotation{1, 0, 0, 0};
        glm::vec2 size{0, 0};
        std::uint64_t stamp = 0;  // changes whenever any of this changes
        std::uint64_t parentStamp = 0;
        std::uint64_t asOf = 0;  // the number of `changes` when this was last up to date
        bool onRectangle = false;
    };
    void change();
    [[nodiscard]] const World& world() const;
    void follow(const World* above) const;
    [[nodiscard]] Rectangle& rectangle();
    [[nodiscard]] glm::vec2 anchorPoint(const glm::vec2& parentSize, const glm::vec2& parentPivot) const;
    [[nodiscard]] glm::vec2 anchorPoint() const;

    const Placed* m_parent = nullptr;
    glm::vec3 m_position{0, 0, 0};  // of a rectangle only z counts; the rest follows from its anchors
    glm::quat m_rotation{1, 0, 0, 0};
    glm::vec3 m_scale{1, 1, 1};
    std::unique_ptr<Rectangle> m_rectangle;
    mutable World m_world;
    mutable bool m_changed = true;
};

// Degrees about x, y and z, applied as z, then x, then y, to a rotation and back.
glm::quat rotationFrom(const glm::vec3& degrees);
glm::vec3 anglesOf(const glm::quat& rotation);
