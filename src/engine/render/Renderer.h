#pragma once

#include "render/DrawList.h"
#include "scene/Component.h"

class Sight;
struct Still;

// Base of every component that can be seen: sprites, meshes, particles, texts in the world, canvases.
//
// Pictures lie on one another by sorting layer, then order, then distance from the viewer, the
// nearest on top; of those that are equally far, the one that was made last. Whoever overrides
// enable or disable calls the one here too.
class Renderer : public Component {
public:
    // A third switch, beside the two that every component has: its object active, itself enabled.
    [[nodiscard]] bool visible() const { return m_visible; }
    void setVisible(bool visible) { m_visible = visible; }

    [[nodiscard]] const std::string& sortingLayer() const { return m_sortingLayer; }
    [[nodiscard]] int order() const { return m_order; }
    void setSorting(std::string layer, int order);
    void setOrder(int order) { m_order = order; }

    // The shared material: changing its values changes all that use it. None means the plain one.
    [[nodiscard]] const Asset<Material>& sharedMaterial() const { return m_material; }
    void setMaterial(Asset<Material> shared);
    // This renderer's own copy, made when it is first asked for.
    Material& material();
    // Values for this renderer alone, asked before those of any material.
    [[nodiscard]] ShaderValues& values() { return m_values; }
    [[nodiscard]] const ShaderValues& values() const { return m_values; }

    [[nodiscard]] virtual Bounds bounds() const = 0;  // in the world, also while inactive
    [[nodiscard]] std::uint64_t born() const { return m_born; }

    // Whether the camera shows the renderer: its layers must include the object's. Below a canvas,
    // it must show the canvas.
    [[nodiscard]] virtual bool shownBy(const Camera& camera) const;
    // Whether it is drawn when all cameras are done, in a space whose units are the screen's
    // points, (0, 0) lower left.
    [[nodiscard]] virtual bool onTop() const;
    [[nodiscard]] virtual bool isCanvas() const { return false; }
    // Asked before much is made for the renderer, or it is sorted among the others. One that can't
    // tell at once says `perhaps`.
    enum class Seen {
        perhaps,
        notNow,
        away  // and stays so until it or the camera has moved
    };
    [[nodiscard]] virtual Seen seenIn(const Sight& /*sight*/) const { return Seen::perhaps; }
    // The picture of what lies behind a renderer that stops the world there; others have none.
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
    // The look that the material and values above give to triangles.
    [[nodiscard]] Look look(Texture* texture) const;
    void changeReach() { m_away = {}; }  // it may be seen from farther off than before

private:
    friend class Painter;
    [[nodiscard]] const Renderer* canvas() const;  // the one that holds it, if any
    bool m_visible = true;
    std::string m_sortingLayer = "Default";
    int m_order = 0;
    Asset<Material> m_material;
    bool m_ownMaterial = false;
    ShaderValues m_values;
    std::uint64_t m_born;  // orders what is equally far
    // Where it was, and what the cameras showed, when it was last found to be away from all of them.
    struct Away {
        std::uint64_t place = 0, view = 0;
        friend bool operator==(const Away&, const Away&) = default;
    } m_away;
};
