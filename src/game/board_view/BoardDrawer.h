#pragma once

#include "Board.h"
#include "board_view/DrawnBoard.h"
#include "board_view/LevelHud.h"
#include "ui/HastyTaps.h"
#include "ui/Presses.h"

#include <optional>

class ChibiEffector;

namespace Quorb {

// The board of one level: its template has this component. It makes and owns the board, shows it,
// brings it the player's taps and lets it run, one step in each frame in which no effect holds it.
//
// Destroying the object ends the level's board, also from inside the board's own step.
class BoardDrawer : public Component, public HandlesAnyPress, public ShowsNews {
public:
    struct Services {
        ILevelManager& levelManager;
        ObjectsProvider& templates;
        SoundsProvider* sounds = nullptr;  // null: the board is silent
    };
    // Call `Init` and then `startLevel`, once each, right after the template was instantiated. The middle
    // of the board will lie at `imageTarget`.
    void Init(const Services& services, Camera& camera, const SceneObject* imageTarget);
    Board& startLevel(const Level& level, int seed, std::vector<LevelsEmitOrder::Row> emitOrder = {});

    [[nodiscard]] Board* board() const { return m_board.get(); }
    [[nodiscard]] DrawnBoard& view() { return *m_view; }
    [[nodiscard]] LevelHud& hud() { return *m_hud; }
    // The player has pressed something else, so that his next tap doesn't repeat one of the last.
    void forgetTaps() { m_lastTap = m_otherTap = std::nullopt; }
    // To be called each frame while a tap on this tile waits for the board. It counts only then, and what it
    // brings is seen later.
    void tapWaits(const Piece& tile) {
        for (std::optional<Tap>* tap : {&m_lastTap, &m_otherTap})
            if (*tap && (*tap)->met.tile == &tile) (*tap)->at = scene().clock().real();
    }
    // A popup over the board has closed by itself. A tap counts once the player can have seen that.
    void uncover() { m_uncovered = scene().clock().real(); }

    static constexpr auto record() { return fields(field(&BoardDrawer::m_own, "templates")); }

protected:
    void frame() override;
    void pressedInWorld(const PressEvent& press) override;
    void releasedInWorld(const PressEvent& press) override;
    [[nodiscard]] bool isUnseen(const glm::vec3& world) const override;

private:
    BoardTemplates m_own;
    ILevelManager* m_levelManager = nullptr;
    glm::vec2 m_target{0, 0};
    std::optional<LevelHud> m_hud;
    std::unique_ptr<DrawnBoard> m_view;
    std::unique_ptr<Board> m_board;
    std::optional<int> m_fingerBeside;  // a finger that is down and met no cell

    // What a tap meets: the tile, the number of moves made, and the tool in the player's hand.
    struct Met {
        const Piece* tile = nullptr;
        int moves = 0;
        const BoosterActivator* armed = nullptr;
        friend bool operator==(const Met&, const Met&) = default;
    };
    [[nodiscard]] Met metAt(Vec2 cell) const;
    struct Tap {
        Vec2 place;  // in cells
        Seconds at = 0;
        Met met = {};
    };
    // The last two taps at different places: two thumbs take turns.
    std::optional<Tap> m_lastTap, m_otherTap;
    [[nodiscard]] bool isSamePlace(Vec2 place, const std::optional<Tap>& tap) const;
    std::optional<Seconds> m_uncovered;
};

}  // namespace Quorb
