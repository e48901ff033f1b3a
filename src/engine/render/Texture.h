#pragma once

#include "packs/Picture.h"
#include "render/Gl.h"
#include "scene/Asset.h"

#include <glm/vec2.hpp>

// A picture on the graphics card. (0, 0) is its lower left corner, (1, 1) the upper right one.
class Texture : public AssetBase {
public:
    struct Use {
        // Drawn smaller than it is, on tablets and in small windows: then it needs mipmaps.
        bool shrinks = true;
        bool repeats = false;
        bool smooth = true;
    };
    // The picture's colours are already multiplied by its alpha, as the content build stores them.
    explicit Texture(Picture picture, Use use);
    explicit Texture(Picture picture) : Texture(std::move(picture), Use()) {}

    // Empty, to be filled in parts; one byte for each point, which is drawn as white of that strength. For glyphs:
    // text is then drawn with the same shader as pictures, and in the same call.
    static std::shared_ptr<Texture> ofStrengths(int width, int height);
    // (x, y) is the lower left corner of the part; its rows come from the top down.
    void setPart(int x, int y, int width, int height, std::span<const std::uint8_t> strengths);

    ~Texture() override;
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    void unload() override;

    [[nodiscard]] glm::vec2 size() const { return {m_width, m_height}; }
    [[nodiscard]] GLuint id() const { return m_id; }

private:
    Texture(int width, int height) : m_width(width), m_height(height) {}
    void make(Use use);
    int m_width, m_height;
    GLuint m_id = 0;
    unsigned m_context = 0;
};

// Stands in for what is missing or broken, so that it is seen: pink squares.
std::shared_ptr<Texture> missingTexture();

// From a PNG file that came from anywhere. A broken one is logged with its reason and looks like a missing one.
std::shared_ptr<Texture> textureFromPng(std::span<const std::uint8_t> png, std::string_view source);
