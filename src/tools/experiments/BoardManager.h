#pragma once

#include "base/Random.h"
#include "scene/Template.h"

// A board for experiments, separate from the game's own. A tap removes a tile, with all touching tiles that
// have the same tag. The other tiles of each column move towards row 0, and new ones fill the rest in the
// next frame.
//
// The board needs only templates. A tile reports a tap by calling `onItemClicked`. The board moves a tile by
// the message "StartTranslation", with the number of rows, and then sends "Play" to the tile and
// its children.
class BoardManager : public Component {
public:
    static constexpr int most = 10;

    int columns = 8, rows = 8;  // at most 10 each
    float scaleX = 1, scaleY = 1;
    std::vector<Asset<Template>> outerWallTiles, items;  // a random one is taken for each cell

    void onItemClicked(SceneObject& tile);

    [[nodiscard]] SceneObject* tileAt(int column, int row) const {
        return m_tiles.at(cell(column, row)).get();
    }
    [[nodiscard]] SceneObject* boardHolder() const { return m_boardHolder.get(); }

    RECORD(BoardManager, columns, rows, scaleX, scaleY, outerWallTiles, items)

protected:
    void start() override;
    void frame() override;

private:
    [[nodiscard]] static std::size_t cell(int column, int row) {
        return static_cast<std::size_t>(column * most + row);
    }
    [[nodiscard]] glm::vec3 placeOf(int column, int row) const;  // on the board; row 0 is the highest
    SceneObject* lay(const std::vector<Asset<Template>>& templates, const glm::vec3& place);
    void BoardSetup();
    void LayoutObjectAtRandom();
    void checkRelatedItems(int column, int row, const std::string& tag);
    void moveItems();

    std::array<Ref<SceneObject>, most * most> m_tiles;
    std::vector<Ref<SceneObject>> m_toDestroy;
    Ref<SceneObject> m_boardHolder;
    LooseRandom m_random;
    bool m_needUpdate = false;
};
