#pragma once

#include "render/Camera.h"
#include "render/Renderer.h"
#include "render/Still.h"
#include "time/Clock.h"
#include "ui/CanvasPart.h"

// Shows the pictures and texts on its object and below it, the last child on top. Templates are
// designed for a canvas of 1920 x 1080 units; on other screens it grows to one side, so that
// nothing is ever cut off.
//
// A canvas lies on top of everything, or at a distance in front of a camera, which it follows. Its
// object gets its place in the call that wakes it or changes its camera, so that whatever lies on
// it has its place in the world at once.
//
// With `stillsBehind` it shows what lies behind as a single soft picture, in the shade: for popups,
// whose players look at nothing else. The world comes to rest with the first popup, and stays so
// where one follows another. With `keepsBehind` it shows what lies behind as it is, but drawn only
// once: for what hardly ever changes.
//
// `deafFor` is for popups where a tap costs a lot: they take no presses at first, because a player
// who doesn't expect them taps on for a moment.
//
// With `shieldsWorld` what lies on it takes every press there: even those in the world who hear of
// any press don't hear of it.
//
// A canvas below another one changes nothing, unless it has a sorting of its own: then it is drawn
// and pressed where that says, which lifts a single control above a dark panel.
class Canvas : public Renderer, public CanvasPart {
public:
    static constexpr glm::vec2 designedFor{1920, 1080};
    [[nodiscard]] static float pointsPerUnit(const glm::vec2& screen);

    void showThrough(Camera* camera, float distance);  // no camera: on top of everything
    void showOnTop() { showThrough(nullptr, 0); }
    [[nodiscard]] Camera* camera() const;  // that of the canvas that holds all
    [[nodiscard]] float distance() const { return m_distance; }
    void setDistance(float distance) { showThrough(m_camera.get(), distance); }
    [[nodiscard]] const Canvas& outermost() const;        // the one that holds all
    void lookBehindAgain() { m_still.coloured = false; }  // call it when something there has changed

    [[nodiscard]] bool isPopup() const { return m_stillsBehind; }
    [[nodiscard]] Seconds shownSince() const { return m_shownSince; }  // in real time
    [[nodiscard]] Seconds deafFor() const { return m_deafFor; }

    // Only for a canvas below another one.
    [[nodiscard]] bool hasOwnSorting() const { return m_ownSorting; }
    void setOwnSorting(bool own) { m_ownSorting = own; }

    // Points of the screen count from its lower left corner.
    [[nodiscard]] glm::vec3 screenToWorld(const glm::vec2& screen) const;
    [[nodiscard]] glm::vec2 worldToScreen(const glm::vec3& world) const;
    [[nodiscard]] glm::vec2 screenToLocal(const glm::vec2& screen) const;  // in units from the middle

    // The topmost object whose picture lies there, fully transparent ones too.
    [[nodiscard]] SceneObject* hit(const glm::vec2& screen) const;
    // All canvases that are shown in this world, the topmost first.
    [[nodiscard]] static std::vector<Canvas*> all(Scene& scene);
    // Whether something lies there on a canvas that shields the world.
    [[nodiscard]] static bool shieldsWorldAt(Scene& scene, const glm::vec2& screen);

    [[nodiscard]] Bounds bounds() const override;
    [[nodiscard]] bool isCanvas() const override { return true; }
    [[nodiscard]] bool shownBy(const Camera& camera) const override;
    [[nodiscard]] bool onTop() const override;
    [[nodiscard]] Still* still() override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), field(&Canvas::m_cameraName, "camera"),
            field(&Canvas::m_distance, "distance"), field(&Canvas::m_ownSorting, "ownSorting"),
            field(&Canvas::m_stillsBehind, "stillsBehind"), field(&Canvas::m_keepsBehind, "keepsBehind"),
            field(&Canvas::m_shade, "shade"), field(&Canvas::m_shieldsWorld, "shieldsWorld"),
            field(&Canvas::m_deafFor, "deafFor"));
    }

protected:
    void wake() override;
    void enable() override;
    void disable() override;
    void draw(DrawList& list) override;
    bool enter(DrawList& list) override;
    [[nodiscard]] bool admits(const glm::vec3& world) const override;

private:
    [[nodiscard]] const Canvas* above() const;  // the nearest canvas that holds this one
    [[nodiscard]] bool drawnAlone() const { return m_ownSorting || !above(); }
    void place();
    [[nodiscard]] Camera::Part partOfScreen() const;
    void beginRest();
    [[nodiscard]] float stillStrength() const;
    void drawStill(DrawList& list);
    void drawTree(DrawList& list, const SceneObject& object);
    [[nodiscard]] SceneObject* hitBelow(SceneObject& object, const glm::vec3& world) const;

    std::string m_cameraName;  // of the object with the camera; empty: on top of everything
    Ref<Camera> m_camera;
    float m_distance = 30;
    bool m_ownSorting = false;
    bool m_stillsBehind = false, m_keepsBehind = false;
    Colour m_shade{0, 0, 0, 0};  // lies over what is stilled
    bool m_shieldsWorld = false;
    Seconds m_deafFor = 0;  // so long after it was shown
    Still m_still;
    Seconds m_shownSince = 0, m_restsSince = 0;
    std::vector<CanvasPart*> m_parts;  // of the objects that are just being drawn
};
