#pragma once

#include "render/Camera.h"
#include "render/Renderer.h"
#include "render/Still.h"
#include "time/Clock.h"
#include "ui/CanvasPart.h"

// Shows the pictures and texts on its object and below it, the last child on top. Templates are designed for
// a canvas of 1920 x 1080 units; on other screens it grows to one side, so that nothing is ever cut off.
//
// A canvas lies on top of everything, or at a distance in front of a camera, which it follows. It is put into
// its place as soon as it wakes or gets another camera, so that the places of all things on it are right
// at once.
//
// `stillsBehind` is for popups: all that lies behind is replaced by a single picture, soft and darker.
// The picture fades in with the first popup, and stays if another popup follows at once. `keepsBehind`
// is for canvases in front of things that hardly ever change: these are drawn only once, and sharp.
//
// `deafFor` is for popups where a tap costs a lot: they take no presses at first, because a player who
// doesn't expect them taps on for a moment.
//
// With `shieldsWorld` things on the canvas keep presses from the world behind them, even from components that
// otherwise hear of every press (`HandlesAnyPress`).
//
// A canvas below another one has no effect unless it has a sorting of its own. With one, the things on it can
// be drawn and pressed in front of others, as a single control above a dark panel.
class Canvas : public Renderer, public CanvasPart {
public:
    static constexpr glm::vec2 designedFor{1920, 1080};
    [[nodiscard]] static float pointsPerUnit(const glm::vec2& screen);

    void showThrough(Camera* camera, float distance);  // no camera: on top of everything
    void showOnTop() { showThrough(nullptr, 0); }
    [[nodiscard]] Camera* camera() const;  // that of the outermost canvas
    [[nodiscard]] float distance() const { return m_distance; }
    void setDistance(float distance) { showThrough(m_camera.get(), distance); }
    [[nodiscard]] const Canvas& outermost() const;  // the highest canvas above this one, or itself
    // Call this when something behind the canvas has changed.
    void lookBehindAgain() { m_still.coloured = false; }

    [[nodiscard]] bool isPopup() const { return m_stillsBehind; }
    [[nodiscard]] Seconds shownSince() const { return m_shownSince; }  // in real time
    [[nodiscard]] Seconds deafFor() const { return m_deafFor; }

    // Whether the canvas has a sorting of its own. This only matters for a canvas below another one.
    [[nodiscard]] bool hasOwnSorting() const { return m_ownSorting; }
    void setOwnSorting(bool own) { m_ownSorting = own; }

    // Points of the screen count from its lower left corner.
    [[nodiscard]] glm::vec3 screenToWorld(const glm::vec2& screen) const;
    [[nodiscard]] glm::vec2 worldToScreen(const glm::vec3& world) const;
    [[nodiscard]] glm::vec2 screenToLocal(const glm::vec2& screen) const;  // in units from the middle

    // The topmost object that takes presses at this place, even if it is transparent.
    [[nodiscard]] SceneObject* hit(const glm::vec2& screen) const;
    // All canvases that are shown in this world, the topmost first.
    [[nodiscard]] static std::vector<Canvas*> all(Scene& scene);
    // Whether a canvas with `shieldsWorld` has something at this place.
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
    [[nodiscard]] const Canvas* above() const;  // the next canvas above this one
    [[nodiscard]] bool drawnAlone() const { return m_ownSorting || !above(); }
    void place();
    [[nodiscard]] Camera::Part partOfScreen() const;
    void beginRest();
    [[nodiscard]] float stillStrength() const;
    void drawStill(DrawList& list);
    void drawTree(DrawList& list, const SceneObject& object);
    [[nodiscard]] SceneObject* hitBelow(SceneObject& object, const glm::vec3& world) const;

    std::string m_cameraName;  // name of the camera's object; empty: on top of everything
    Ref<Camera> m_camera;
    float m_distance = 30;
    bool m_ownSorting = false;
    bool m_stillsBehind = false, m_keepsBehind = false;
    Colour m_shade{0, 0, 0, 0};  // colour that is laid over the picture behind a popup
    bool m_shieldsWorld = false;
    Seconds m_deafFor = 0;  // how long it takes no presses after it was shown
    Still m_still;
    Seconds m_shownSince = 0, m_restsSince = 0;
    std::vector<CanvasPart*> m_parts;  // kept between calls, so that drawing allocates nothing
};
