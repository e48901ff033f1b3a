#include "board/support/Film.h"
#include "catalogue/CoverTypes.h"

#include <gtest/gtest.h>

#include <map>

using enum EPieceType;
using Quorb::Colors;

namespace {

// Remembers which parts of the board are dark.
struct DimmedView : HeadlessView {
    using HeadlessView::HeadlessView;
    std::map<std::uint32_t, Colors> looks;
    float everywhere = 0, blankets = 0;

    void updateDarkFactor(ViewObject object, Colors color) override { looks[object.id] = color; }
    void setGlobalShaderFloat(std::string_view, float value) override { everywhere = value; }
    void SetBlanketDarknessFloat(float value) override { blankets = value; }
};

struct DimmedBoard : PlayedBoard<DimmedView> {
    DimmedBoard() {
        Level file = Level::New({});
        file.slots = CellGrid(3, std::vector<std::optional<Cell>>(1, Cell()));
        for (std::size_t x = 0; x < 3; ++x) (*file.slots)[x][0]->type = x == 0 ? BALL_RED : BALL_BLUE;
        (*file.slots)[1][0]->layers = {ICE};
        (*file.slots)[2][0]->portal = 0;
        begin(file, 1);
    }
    [[nodiscard]] std::string dark() {
        std::string cells;
        for (const Slot* slot : board.grid().slots()) cells += look(slot->m_filledWith->m_sprite);
        return cells;
    }
    [[nodiscard]] std::string darkPortals() {  // from the first cell to the last one
        return {look(board.grid().at(0, 0)->PortalInObj), look(board.grid().at(2, 0)->PortalOutObj)};
    }

private:
    [[nodiscard]] char look(ViewObject object) {
        return view.looks[object.id] == Colors::DarkenColor ? '#' : '.';
    }
};

}  // namespace

TEST(Darkening, LeavesOutCellsOrPieceTypes) {
    DimmedBoard dimmed;
    Darkening& darkening = dimmed.board.darkening();
    darkening.DarkenAllSlotsExclude(std::vector<Vec2>{{2, 0}});
    EXPECT_EQ(dimmed.dark(), "##.");
    EXPECT_EQ(dimmed.darkPortals(), "#.");
    EXPECT_FLOAT_EQ(dimmed.view.everywhere, 0.7f);
    darkening.RestoreSlotsColor();
    EXPECT_EQ(dimmed.dark(), "...");
    EXPECT_FLOAT_EQ(dimmed.view.everywhere, 0);
    darkening.DarkenAllSlotsExclude(ICE);
    EXPECT_EQ(dimmed.dark(), "#.#") << "a tile with such a layer stays lit";
    EXPECT_TRUE(darkening.isDarkened());
    darkening.DarkenAllSlotsExclude(BLANKET);
    EXPECT_EQ(dimmed.dark(), "###");
    EXPECT_FLOAT_EQ(dimmed.view.blankets, 0);
}
