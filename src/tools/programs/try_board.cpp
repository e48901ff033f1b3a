// A board for experiments, without the rules of the game: tap touching tiles of one kind.

#include "AssetStore.h"
#include "BoardManager.h"
#include "Driver.h"
#include "Engine.h"
#include "GameComponents.h"
#include "base/Usage.h"
#include "input/BoxCollider.h"
#include "render/SpriteRenderer.h"
#include "scene/Motion.h"
#include "ui/Presses.h"

#include <cstdio>

namespace {

// A tile that tells the board of taps, and moves where the board sends it.
class TriedTile : public Component, public HandlesClick {
public:
    // Climbs from the tile's parent towards the root and hands the tap to the first board it
    // meets. The return ends the climb, so a board further up would not get the same tap. Without
    // a board above it, the tile ignores the tap.
    void pointerClick(const PressEvent& /*press*/) override {
        for (SceneObject* above = object().parent(); above; above = above->parent())
            if (auto* board = above->get<BoardManager>()) return board->onItemClicked(object());
    }
    // Each call adds to the target, not to where the tile is at that moment. A tile at height 5
    // that is sent by -1, and by -2 while it still moves, ends at 2 and not somewhere between two
    // rows.
    void StartTranslation(int rows) {
        m_place += glm::vec3(0, rows, 0);
        moveLocalTo(object(), m_place, {.over = 0.25, .ease = Ease::outQuad});
    }
    void Play() {
        scaleTo(
            object(), glm::vec3(1.12f, 0.9f, 1), {.over = 0.08, .after = 0.2, .loops = 2, .pingPong = true});
    }
    static constexpr auto methods() {
        return std::tuple{
            method("StartTranslation", &TriedTile::StartTranslation), method("Play", &TriedTile::Play)};
    }

protected:
    // Must run before the first StartTranslation. Otherwise the rows would be added to the origin
    // instead of the tile's own place.
    void start() override { m_place = object().localPosition(); }

private:
    glm::vec3 m_place{0, 0, 0};  // the tile's place, or the place to which it is moving
};

// Takes only the sprite from the shipped piece and puts it on a new object, so none of the piece's
// other components come along. The name of the picture also becomes the tag.
Asset<Template> tileLike(AssetStore& store, const std::string& picture, bool taken) {
    auto tile = std::make_unique<SceneObject>(picture);
    tile->setTag(picture);
    const Asset<Template> piece = store.load<Template>("Assets/Bundles/board/pieces/" + picture);
    if (!piece) throw std::runtime_error("there is no piece " + picture);
    tile->add<SpriteRenderer>().setSprite(piece->get<SpriteRenderer>()->sprite());
    // A wall tile is passed with false. It gets no collider and no TriedTile, and so has nothing
    // that would tell the board of a tap.
    if (taken) {
        tile->add<BoxCollider>();
        tile->add<TriedTile>();
    }
    return std::make_shared<Template>(std::move(tile));
}

// Looks up the camera by the name "Eye", which main has to give it before.
void tapAll(Driver& driver, const BoardManager& board) {
    const Camera& eye = *driver.find("Eye")->get<Camera>();
    driver.wait(0.1);
    driver.picture("board");
    for (int column = 0; column < board.columns; ++column)
        for (int row = 0; row < board.rows; ++row) {
            // Looks up the tile anew for each tap, because an earlier tap may have put another one
            // there. So this goes through the places of the board, not through the tiles it began
            // with.
            driver.pressAt(eye.worldToScreen(board.tileAt(column, row)->position()));
            driver.wait(0.1);
            // At 0.1 seconds a move of 0.25 seconds is still under way, so the picture shows it.
            // Only the bottom index of each column gets one: 8 pictures for 64 taps. The longer
            // wait then lets the moves end before the next tap.
            if (row == 0) driver.picture("tapped");
            driver.wait(0.6);
        }
}

}  // namespace

constexpr Usage usage{.ways = R"(
try_board             in a window, eight by eight
try_board 10 6        of another size
try_board 8 8 FOLDER  taps every tile once, and leaves pictures there
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    // The link leads to the running program itself, so its resources are found from whatever
    // folder it is started in.
    const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    setResourceFolder(program / "resources");
    const Path pictures = argc > 3 ? Path(argv[3]) : std::filesystem::temp_directory_path() / "board-to-try";
    std::filesystem::create_directories(pictures);
    Settings settings;
    settings.screen = {.width = 1280, .height = 960};
    Engine engine({.settings = settings,
        .writable = pictures,
        .shipped = program / "content",
        .title = "A board to try ideas on",
        .offScreen = argc > 3});
    const ComponentTypes types = gameComponents();
    AssetStore store(types);
    store.open(program / "content/common.uab");

    SceneObject& eye = engine.scene.create("Eye");
    eye.setPosition({0, 0, -10});
    auto& camera = eye.add<Camera>();
    camera.setBackground(Colour{0.56f, 0.74f, 0.78f, 1});
    auto& board = engine.scene.create("Board to try").add<BoardManager>();
    // The size counts only when both numbers are given. With one alone, the board keeps the size
    // it has by default.
    if (argc > 2) {
        board.columns = std::atoi(argv[1]);
        board.rows = std::atoi(argv[2]);
    }
    // Half the longer side and a margin of 1.5 for the walls: 10 by 6 gives 6.5. The cast comes
    // before the division, so that an odd side keeps its half.
    camera.setOrthographicSize(static_cast<float>(std::max(board.rows, board.columns)) / 2 + 1.5f);
    for (const char* colour : {"red", "blue", "green", "yellow"})
        board.items.push_back(tileLike(store, std::string("ball-") + colour, true));
    board.outerWallTiles = {tileLike(store, "static-block-1", false)};
    if (argc <= 3) {
        engine.run();
        return 0;
    }
    Driver driver(engine, pictures);
    tapAll(driver, board);
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
