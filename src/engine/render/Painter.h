#pragma once

#include "render/DrawList.h"
#include "render/Visuals.h"
#include "scene/fwd.h"
#include "time/Clock.h"

struct Still;

// Draws a world: what each camera sees, in the order of the cameras' depth, then what lies on top of everything.
class Painter {
public:
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    // The picture has the size that the world's Visuals say; its lower left corner lies at `origin` in the window.
    // Without colours all is done but for the points themselves, which nobody looks at.
    enum class Colours { all, none };
    void draw(Scene& scene, const glm::ivec2& origin = {0, 0}, Colours colours = Colours::all);
    [[nodiscard]] Picture picture() const;  // the last one drawn, as long as it hasn't been shown

    struct Counts {
        int calls = 0, pieces = 0, triangles = 0;
    };
    [[nodiscard]] const Counts& counts() const { return m_counts; }  // of the last picture

private:
    struct Item {
        std::uint64_t place;  // by layer, order and distance: the first is covered by the rest
        std::uint64_t born;
        Renderer* renderer;
        friend auto operator<=>(const Item&, const Item&) = default;
    };
    // What one camera shows, or what lies on top of all cameras: items up to `end`.
    struct Pass {
        const Camera* camera;
        std::size_t end;
    };
    enum class Which { there, leaving };
    void collect(const Visuals& visuals, Which which);
    void drawPasses(const Visuals& visuals, std::size_t from, std::size_t to);
    void takeStill(const Visuals& visuals, Still& still, std::size_t behind, Colours colours);
    void takeFarewell(const Visuals& visuals, Seconds now);
    void drawFarewell(const Visuals& visuals, Seconds now);
    void setArea(const glm::ivec2& size);
    void setPart(const Camera* camera);  // of the area, for what the camera shows
    void drawItems(const Visuals& visuals, std::span<const Item> items, const Camera* camera);
    void sendCalls();
    void sendVertices();
    void setValues(const DrawList::Call& call);

    DrawList m_list;
    std::vector<Item> m_items;
    std::vector<Camera*> m_cameras;
    std::vector<Pass> m_passes;
    std::shared_ptr<Shader> m_plain;
    // For what has no picture, and for one that is still being read.
    std::shared_ptr<Texture> m_white, m_clear;
    GLuint m_vertexArray = 0, m_vertexBuffer = 0, m_indexBuffer = 0;
    unsigned m_context;
    glm::ivec2 m_origin{0, 0}, m_size{0, 0};          // of the picture in the window
    glm::ivec2 m_partOrigin{0, 0}, m_partSize{0, 0};  // of what is just being drawn
    Counts m_counts;
    bool m_awaitsPictures = false;  // some of what was drawn is still being read
    // How a popup looked that has closed: for a moment it fades over what comes after it.
    std::shared_ptr<Texture> m_farewell;
    Seconds m_farewellSince = 0;
};
