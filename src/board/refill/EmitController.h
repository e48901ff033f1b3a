#pragma once

#include "catalogue/PieceTypes.h"
#include "data/Record.h"
#include "fwd.h"

#include <vector>

// Says at which of the first ten attempts at a level players get the easier chances: those where `emitNumber`
// has a 2. Each row is for a range of levels.
struct LevelsEmitOrder {
    struct Row {
        int fromLevel = 0;
        int toLevel = 0;
        std::vector<int> emitNumber;
        RECORD(Row, fromLevel, toLevel, emitNumber)
    };
    std::vector<Row> emitOrder;
    RECORD(LevelsEmitOrder, emitOrder)
};

// Draws the pieces that come onto a board, from the level's weights and the board's seeded generator.
class EmitController {
public:
    enum class Difficulty { Regular = 1, Easey = 2, Hard = 3 };

    EmitController() = default;
    EmitController(const Level& level, const std::vector<LevelsEmitOrder::Row>& order, ILevelManager& manager,
        bool editorMode);

    // These two functions draw a random tile: for the board's beginning, and for the refill. When nothing may
    // be drawn, they return BALL_EMPTY, which leaves the cell empty. The log says so once.
    EPieceType ChooseInitialRandTile(Quorb::Board& board);
    EPieceType ChooseEmitRandTile(Quorb::Board& board);
    EPieceType ChooseEmitRandColor(Quorb::Board& board);  // UNKNOWN when there is no colour to draw

    void AddIgnoreType(EPieceType type) { m_ignoreTypes.push_back(PieceTypeToChanceType(type)); }
    void RemoveIgnoreType(EPieceType type) { std::erase(m_ignoreTypes, PieceTypeToChanceType(type)); }
    void ClearIgnoreTypes() { m_ignoreTypes.clear(); }
    void LimitDroppersByGoals(const Quorb::Goals& goals);
    [[nodiscard]] bool HasType(EPieceType type) const;
    [[nodiscard]] Difficulty GetDifficulty() const { return m_difficulty; }

private:
    struct EmitStep {
        float thresh;
        EPieceType createType;
    };
    using Weights = std::vector<int>;
    using Ladder = std::vector<EmitStep>;
    static void createRandLadder(const Weights& weights, Ladder& ladder);
    static EPieceType draw(Quorb::Board& board, const Ladder& ladder);
    EPieceType chooseRandPiece(Quorb::Board& board, const Weights& weights, const Ladder& ladder);
    bool leaveOut(Quorb::Board& board, bool halvesCount);

    Difficulty m_difficulty = Difficulty::Regular;
    Weights m_initChance, m_emitChance, m_maxAmount;
    Ladder m_randInitLadder, m_randEmitLadder;
    std::vector<EChanceType> m_ignoreTypes;
    Weights m_tmpChances;  // kept from draw to draw, to reuse their memory
    Ladder m_tmpLadder;
    bool m_saidEmpty = false;
};
