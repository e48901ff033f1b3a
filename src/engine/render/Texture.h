#pragma once

#include "packs/Picture.h"
#include "render/Gl.h"
#include "scene/Asset.h"

#include <glm/vec2.hpp>

#include <functional>
#include <future>

class Worker;

// A picture on the graphics card. (0, 0) is its lower left corner, (1, 1) the upper right one.
//
// A texture made with a `Read` can rest: then it takes no memory on the card. It rests until it is
// first drawn, and may rest again once nobody has drawn it for a while.
class Texture : public AssetBase {
public:
    struct Use {
        // Mipmaps, each half as large as the one before. They are needed where a texture is drawn smaller
        // than it is, as on tablets and in small windows.
        int smallerLevels = 3;
        bool repeats = false;
        bool smooth = true;
    };
    // The picture's colours are already multiplied by its alpha, as the content build stores them.
    explicit Texture(Picture picture, Use use);
    explicit Texture(Picture picture) : Texture(std::move(picture), Use()) {}
    // Reads the picture, on the worker where there is one. A DataError is logged, and the picture then looks
    // like a missing one. `room` is memory that an earlier picture has left.
    using Read = std::function<Picture(Bytes room)>;
    Texture(Read read, Use use, Worker* worker);

    // A texture with the picture that `draw` draws; its lower left corner is (0, 0). The screen stays
    // as it is.
    static std::shared_ptr<Texture> drawn(const glm::ivec2& size, const std::function<void()>& draw);
    // An empty texture for glyphs, to be filled in parts. It has one byte for each point, which is drawn as
    // white of that strength. So text needs no other shader than pictures, and can be drawn in the same call.
    static std::shared_ptr<Texture> ofStrengths(int width, int height);
    // (x, y) is the lower left corner of the part. `strengths` begins with the top row.
    void setPart(int x, int y, int width, int height, std::span<const std::uint8_t> strengths);

    ~Texture() override;
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    void unload() override;

    [[nodiscard]] glm::vec2 size();  // reads the picture first, if need be
    [[nodiscard]] GLuint id();       // for drawing it; none while it is still being read
    // A number that changes with what the texture shows. No two textures have the same one.
    [[nodiscard]] std::uint32_t version() const { return m_version; }

    [[nodiscard]] bool isComing() const;  // it is being read, or has been and isn't on the card yet
    void prepare();                       // begins to read it: it will soon be drawn
    bool sendIfRead();                    // sends it to the card if it was read; true if it did so
    void forgetDrawing() { m_drawn = false; }
    static void dropSpareRoom();
    // Lets the texture rest if it can be read again and wasn't drawn since forgetDrawing. True if it
    // goes to rest now.
    bool rest();

private:
    using Levels = std::vector<Picture>;  // the picture and its smaller copies
    static Levels levelsOf(Picture picture, const Use& use);

    Texture(int width, int height) : m_width(width), m_height(height), m_awake(true) {}
    void make();
    void send(const Levels& levels);
    void release();

    int m_width = 0, m_height = 0;
    Use m_use;
    Read m_read;
    Worker* m_worker = nullptr;
    std::shared_future<std::shared_ptr<Levels>> m_coming;
    bool m_awake = false, m_drawn = false;
    GLuint m_id = 0;
    std::uint32_t m_version = 0;
    unsigned m_context = 0;
};

// Makes a texture of a JPEG or PNG file from outside. Its first bytes decide which kind it is, not its name.
// For a damaged or too large file there is none, and the reason is logged.
std::shared_ptr<Texture> textureFromOutside(std::span<const std::uint8_t> file, std::string_view source);
