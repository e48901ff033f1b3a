#pragma once

#include "render/DrawList.h"
#include "render/Sight.h"
#include "render/Visuals.h"
#include "scene/fwd.h"
#include "time/Clock.h"

class Cuts;
struct Still;

// Draws a world: what each camera sees, in the order of the cameras' depth, then what lies on top of
// everything. A picture that would equal the last one isn't drawn.
//
// When something comes or goes all at once (see Cuts), the last picture fades over the next ones.
class Painter {
public:
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    // `none` does everything except colour the points: for pictures that nobody looks at.
    enum class Colours { all, none };
    // Draws a picture of the size that the world's Visuals say, with its lower left corner at `origin` in the
    // window. False when nothing has changed since the last time.
    bool draw(Scene& scene, const glm::ivec2& origin = {0, 0}, Colours colours = Colours::all);
    void drawAgain() { m_again = true; }  // the window may have lost the last picture
    void forget() { m_last.steps = 0; }   // nothing of the last picture can be used any more
    // Whether a camera has come, or all was lost with the card, but the player doesn't see the new picture
    // until it is whole.
    [[nodiscard]] bool awaitsView() const { return m_viewCameAt.has_value(); }
    // Reads back the last picture. This only works before the window has shown it.
    [[nodiscard]] Picture picture() const;

    struct Counts {
        int calls = 0, pieces = 0, triangles = 0;
    };
    [[nodiscard]] const Counts& counts() const { return m_counts; }  // of the last picture
    [[nodiscard]] std::int64_t drawn() const { return m_drawn; }     // pictures since the start

private:
    void beginContext();
    struct Item {
        std::uint64_t place;  // from layer, order and distance; higher places cover lower ones
        std::uint64_t born;
        Renderer* renderer;
        friend auto operator<=>(const Item&, const Item&) = default;
    };
    // The items that one camera shows, or those on top of all cameras. `end` is the place in `m_items` behind
    // the last one.
    struct Pass {
        const Camera* camera;
        std::size_t end;
    };
    // Draw calls for one part of the picture. All steps are listed before anything is drawn, so that they can
    // be compared with those of the last picture.
    struct Step {
        glm::ivec2 origin, size;        // in the picture
        std::optional<Colour> cleared;  // the colour with which the part is first cleared
        DrawList list;
    };
    struct Drawing {
        std::vector<Step> room;  // never shrinks; the first `steps` are in use
        std::size_t steps = 0;
        glm::ivec2 origin{0, 0}, size{0, 0};
        Colours colours = Colours::all;
        Step& add(const Camera* camera);
        [[nodiscard]] bool sameAs(const Drawing& other) const;
    };
    // Where a camera stands and looks to.
    struct Eye {
        glm::mat4 worldToClip{0};
        Sight sight{worldToClip};
        glm::vec3 from{0}, along{0};
    };
    void collect(const Visuals& visuals);
    std::uint64_t lookThroughCameras();
    void listPasses(const Visuals& visuals, std::size_t from, std::size_t to);
    void takeStill(const Visuals& visuals, Still& still, std::size_t behind, Colours colours);
    [[nodiscard]] std::shared_ptr<Texture> drawnAside();
    void lookForCuts(const Cuts& cuts, Seconds now);
    [[nodiscard]] bool hasLast() const { return m_last.steps > 0 && m_last.colours == Colours::all; }
    [[nodiscard]] bool waits(Seconds now);
    bool showLastAgain();
    void takeFarewell();
    void listFarewell(const Visuals& visuals, Seconds now);
    void begin(const glm::ivec2& origin, const glm::ivec2& size, Colours colours = Colours::all);
    void listItems(const Visuals& visuals, std::span<const Item> items, const Camera* camera, DrawList& list);
    void takeValues(DrawList& list);
    void count();
    static void clearWindow();
    void drawSteps();
    static void drawCalls(const Step& step, const glm::ivec2& origin);
    static void sendVertices(const DrawList& list);
    static void setValues(const Shader& shader, const float*& values, const DrawList::TextureUse*& textures);

    Drawing m_now, m_last;
    std::vector<Item> m_items;
    std::vector<Camera*> m_cameras;
    std::vector<Eye> m_eyes;  // those of `m_cameras`
    std::uint64_t m_view = 0;
    std::vector<Pass> m_passes;
    std::shared_ptr<Shader> m_plain;
    // Textures that are drawn in place of a picture: a white one where there is no picture, a clear one while
    // the picture is still being read.
    std::shared_ptr<Texture> m_white, m_clear;
    GLuint m_vertexArray = 0, m_vertexBuffer = 0, m_indexBuffer = 0;
    unsigned m_context = 0;
    glm::ivec2 m_origin{0, 0}, m_size{0, 0};  // of what was drawn last
    Counts m_counts;
    std::int64_t m_drawn = 0;
    bool m_again = false;
    bool m_awaitsPictures = false;                          // some of what was drawn is still being read
    std::vector<std::uint64_t> m_entered, m_enteredBefore;  // numbers of what was there (see Cuts)
    std::optional<Seconds> m_renewedAt;                     // when the card last lost everything
    Seconds m_cutAt = -1;                                   // when something last came or went
    std::optional<Seconds> m_viewCameAt;                    // when a camera came whose view wasn't seen yet
    // What the player saw before something came or went: for a moment it fades over what he sees now.
    std::shared_ptr<Texture> m_farewell;
    float m_farewellStrength = 0;
    std::optional<Seconds> m_farewellAt;  // when it was last drawn
};
