#include "BoardManager.h"

#include "scene/Scene.h"

void BoardManager::start() {
    columns = std::clamp(columns, 1, most);
    rows = std::clamp(rows, 1, most);
    BoardSetup();
    LayoutObjectAtRandom();
}

glm::vec3 BoardManager::placeOf(int column, int row) const { return {column, rows - 1 - row, 0}; }

SceneObject* BoardManager::lay(const std::vector<Asset<Template>>& templates, const glm::vec3& place) {
    if (templates.empty()) return nullptr;
    const Asset<Template>& drawn =
        templates[static_cast<std::size_t>(m_random.range(0, static_cast<int>(templates.size())))];
    if (!drawn) return nullptr;
    SceneObject& object = scene().instantiate(*drawn, m_boardHolder.get());
    object.setLocalPosition(place);
    return &object;
}

// Puts walls around the board. The board's middle is at the object's place, or half a cell beside it if the
// number of cells is odd.
void BoardManager::BoardSetup() {
    SceneObject& board = scene().create("Board", &object());
    m_boardHolder = board;
    board.setLocalScale({scaleX, scaleY, 1});
    for (int column = -1; column <= columns; ++column)
        for (int row = -1; row <= rows; ++row)
            if (column == -1 || column == columns || row == -1 || row == rows)
                lay(outerWallTiles, {column, row, 0});
    const auto middle = [](int count, float scale) {
        return (static_cast<float>(-(count / 2)) + 0.5f) * scale;
    };
    board.setLocalPosition({middle(columns, scaleX), middle(rows, scaleY), 0});
}

void BoardManager::LayoutObjectAtRandom() {
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            if (Ref<SceneObject>& tile = m_tiles[cell(column, row)]; !tile)
                tile = lay(items, placeOf(column, row));
}

void BoardManager::onItemClicked(SceneObject& tile) {
    const auto found = std::ranges::find(m_tiles, &tile, &Ref<SceneObject>::get);
    if (found == m_tiles.end()) return;
    const auto at = static_cast<int>(found - m_tiles.begin());
    checkRelatedItems(at / most, at % most, tile.tag());
    moveItems();
    m_needUpdate = true;
}

// Removes the neighbours of a cell that have this tag, then the neighbours of these, and so on. The tapped
// tile is removed as a neighbour of the others, so it stays if there are none.
void BoardManager::checkRelatedItems(int column, int row, const std::string& tag) {
    constexpr int around[][2] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    for (const auto& [right, down] : around) {
        const int x = column + right, y = row + down;
        if (x < 0 || y < 0 || x >= columns || y >= rows) continue;
        Ref<SceneObject>& next = m_tiles[cell(x, y)];
        if (!next || next->tag() != tag) continue;
        m_toDestroy.push_back(std::exchange(next, nullptr));
        checkRelatedItems(x, y, tag);
    }
}

void BoardManager::moveItems() {
    for (int column = 0; column < columns; ++column)
        for (int row = 0, from = 0; row < rows; ++row) {
            for (from = std::max(from, row); from < rows && !m_tiles[cell(column, from)];) ++from;
            if (from == rows) break;
            if (from == row) continue;
            Ref<SceneObject>& place = m_tiles[cell(column, row)];
            place = std::exchange(m_tiles[cell(column, from)], nullptr);
            for (const auto& component : place->components())
                component->call("StartTranslation", static_cast<double>(from - row));
            place->walk(SceneObject::Which::activeOnly, [](const SceneObject& each) {
                for (const auto& component : each.components()) component->call("Play");
                return true;
            });
        }
}

void BoardManager::frame() {
    constexpr Seconds destroyDuration = 0.4;  // time until the last tile is removed
    if (std::exchange(m_needUpdate, false)) LayoutObjectAtRandom();
    const std::vector<Ref<SceneObject>> gone = std::exchange(m_toDestroy, {});
    for (std::size_t i = 0; i < gone.size(); ++i)
        if (gone[i])
            gone[i]->destroyAfter(
                destroyDuration * static_cast<Seconds>(i) / static_cast<Seconds>(gone.size()));
}
