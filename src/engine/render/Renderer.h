#pragma once

#include "render/DrawList.h"
#include "scene/Component.h"

class Sight;
struct Still;

// Base of every component that can be seen: sprites, meshes, particles, texts in the world, canvases.
//
// Which picture covers another depends on the sorting layer, then on the order, then on the distance: the
// nearer one is on top. At the same distance it is the one that was made last.
//
// A class that overrides `enable` or `disable` must also call Renderer's own.
class Renderer : public Component {
public:
    // Hides the renderer without switching off its object or the component itself.
    [[nodiscard]] bool visible() const { return m_visible; }
    void setVisible(bool visible) { m_visible = visible; }

    [[nodiscard]] const std::string& sortingLayer() const { return m_sortingLayer; }
    [[nodiscard]] int order() const { return m_order; }
    void setSorting(std::string layer, int order);
    void setOrder(int order) { m_order = order; }

    // The shared material: changing its values changes all that use it. None means the plain one.
    [[nodiscard]] const Asset<Material>& sharedMaterial() const { return m_material; }
    void setMaterial(Asset<Material> shared);
    // This renderer's own copy of the material, made when it is first asked for.
    Material& material();
    // Values for this renderer alone. They come before those of the material.
    [[nodiscard]] ShaderValues& values() { return m_values; }
    [[nodiscard]] const ShaderValues& values() const { return m_values; }

    [[nodiscard]] virtual Bounds bounds() const = 0;  // in the world, also while inactive
    [[nodiscard]] std::uint64_t born() const { return m_born; }

    // Whether the camera shows the renderer. The camera's layers must include that of the object; for an
    // object on a canvas, the camera must show the canvas.
    [[nodiscard]] virtual bool shownBy(const Camera& camera) const;
    // Whether the renderer is drawn after all cameras. Its units are then the points of the screen, with
    // (0, 0) at the lower left.
    [[nodiscard]] virtual bool onTop() const;
    [[nodiscard]] virtual bool isCanvas() const { return false; }
    // Whether the renderer can be seen. This is a quick check before anything else is done for drawing;
    // renderers that can't tell at once say `perhaps`.
    enum class Seen {
        perhaps,
        notNow,
        away  // not on the screen until it or the camera has moved
    };
    [[nodiscard]] virtual Seen seenIn(const Sight& /*sight*/) const { return Seen::perhaps; }
    // The still picture that this renderer shows in place of all that lies behind it. Most renderers
    // have none.
    [[nodiscard]] virtual Still* still() { return nullptr; }

    static constexpr auto record() {
        return fields(field(&Renderer::m_visible, "visible"),
            field(&Renderer::m_sortingLayer, "sortingLayer"), field(&Renderer::m_order, "order"),
            field(&Renderer::m_material, "material"), field(&Renderer::m_values, "values"));
    }

protected:
    Renderer();
    void enable() override;
    void disable() override;

    virtual void draw(DrawList& list) = 0;
    // This renderer's material and values, with this texture, for a DrawList.
    [[nodiscard]] Look look(Texture* texture) const;
    void changeReach() { m_away = {}; }  // call it when the renderer may now reach farther than before

private:
    friend class Painter;
    [[nodiscard]] const Renderer* canvas() const;  // the canvas on which it lies, if any
    bool m_visible = true;
    std::string m_sortingLayer = "Default";
    int m_order = 0;
    Asset<Material> m_material;
    bool m_ownMaterial = false;
    ShaderValues m_values;
    std::uint64_t m_born;  // counts renderers; decides what is on top at the same distance
    // The renderer's place and the cameras' view when it was last found to be off the screen.
    struct Away {
        std::uint64_t place = 0, view = 0;
        friend bool operator==(const Away&, const Away&) = default;
    } m_away;
};
