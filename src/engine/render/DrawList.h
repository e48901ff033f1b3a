#pragma once

#include "render/Material.h"
#include "render/Mesh.h"
#include "render/Texture.h"

#include <array>
#include <span>

// How triangles are drawn. All that it points to must live until the frame is drawn.
struct Look {
    const Material* material = nullptr;  // none: the plain one for pictures
    Texture* texture = nullptr;          // none: the material's `_MainTex`, else white
    const ShaderValues* own = nullptr;   // these come before the material's values
};

// Collects triangles from the back to the front, and makes as few draw calls of them as possible (batching).
//
// Triangles join an earlier call with the same look if nothing that was added in between gets covered
// wrongly. Triangles off the screen are left out. As long as the world doesn't change, nothing is allocated.
class DrawList {
public:
    // The vertices are moved by `place` into the world, and their colours multiplied by `tint`.
    void add(const Look& look, std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles,
        const glm::mat4& place, const Colour& tint = {});

    // These two functions add triangles without copying vertices: first fill the room with vertices that are
    // in the world, then add the triangles for them.
    std::span<Vertex> room(std::size_t vertices);
    void add(const Look& look, std::span<const std::uint16_t> triangles);

    // Until popClip, things are only drawn inside these corners (see Placed::worldCorners), and inside those
    // of earlier calls. A turned rectangle clips as the upright box around it.
    void pushClip(const std::array<glm::vec3, 4>& corners);
    void popClip() { m_clips.pop_back(); }

    // Multiplies the colours of all that is added with a `place` from now on. Groups of pictures fade in
    // this way.
    void setTint(const Colour& tint) { m_tint = tint; }
    [[nodiscard]] const Colour& tint() const { return m_tint; }

    // Right and up in the world as the viewer sees them, for pictures that always face him.
    [[nodiscard]] glm::vec3 right() const { return m_right; }
    [[nodiscard]] glm::vec3 up() const { return m_up; }
    // Turns places of the world into places on the screen, which reaches from -1 to 1.
    [[nodiscard]] const glm::mat4& worldToClip() const { return m_worldToClip; }
    // The size of the part of the screen that is drawn, in points.
    [[nodiscard]] const glm::vec2& screen() const { return m_screen; }

private:
    friend class Painter;

    // A rectangle of the screen, which reaches from -1 to 1.
    struct Area {
        glm::vec2 min{-1, -1}, max{1, 1};
        [[nodiscard]] bool meets(const Area& other) const {
            return min.x < other.max.x && max.x > other.min.x && min.y < other.max.y && max.y > other.min.y;
        }
        [[nodiscard]] bool holds(const Area& other) const {
            return min.x <= other.min.x && max.x >= other.max.x && min.y <= other.min.y &&
                   max.y >= other.max.y;
        }
        friend bool operator==(const Area&, const Area&) = default;
    };
    struct Call {
        Shader* shader;
        Look look;
        Area clip;
        Area covered;
        std::uint32_t indices;
        int lastPiece;
    };
    struct TextureUse {
        GLuint id;
        std::uint32_t version;
        friend bool operator==(const TextureUse&, const TextureUse&) = default;
    };
    struct Piece {
        Area covered;
        std::uint32_t call, firstIndex, indices;
        int before;  // the piece before it in the same call
    };

    void begin(
        Shader& plain, const ShaderValues& global, const glm::mat4& worldToClip, const glm::vec2& screen);
    void endClipsAndTint();
    void orderIndices();  // puts the indices of each call together
    // Whether this list and the other one would draw the very same picture.
    [[nodiscard]] bool sameAs(const DrawList& other) const;
    [[nodiscard]] const ShaderValue* find(const Look& look, ValueName name) const;
    [[nodiscard]] Area areaOf(std::span<const Vertex> vertices) const;
    void writeEachValues(const Shader& shader, const Look& look, std::span<Vertex> vertices);
    [[nodiscard]] bool sameLook(
        const Call& call, const Shader& shader, const Look& look, const Area& clip) const;
    [[nodiscard]] bool covers(const Call& call, const Area& area) const;
    std::uint32_t callFor(Shader& shader, const Look& look, const Area& clip, const Area& area);

    Shader* m_plain = nullptr;
    const ShaderValues* m_global = nullptr;
    glm::mat4 m_worldToClip{1};
    glm::vec2 m_screen{1, 1};
    glm::vec3 m_right{1, 0, 0}, m_up{0, 1, 0};
    std::vector<Area> m_clips;
    Colour m_tint;
    std::vector<Vertex> m_vertices;  // never shrinks; the first `m_used` are in use
    std::size_t m_used = 0, m_roomFrom = 0;
    std::vector<std::uint32_t> m_indices, m_ordered;
    std::vector<Piece> m_pieces;
    std::vector<Call> m_calls;
    // The values for the shaders of all calls, one after the other.
    std::vector<float> m_values;
    std::vector<TextureUse> m_textures;
};
