#include "refill/EmitController.h"

#include "Board.h"
#include "base/Log.h"
#include "catalogue/FallingTypes.h"

#include <algorithm>

using enum EPieceType;

namespace {

constexpr int noLimit = std::numeric_limits<int>::max();
constexpr auto chanceCount = static_cast<std::size_t>(EChanceType::CHANCE_MAX);

int& at(std::vector<int>& list, EChanceType chance) { return list[static_cast<std::size_t>(chance)]; }

// Makes the list of weights as long as the list of kinds.
std::vector<int> weightsOf(const Chances& chances) {
    std::vector<int> weights = chances.value_or(std::vector<int>());
    weights.resize(chanceCount);
    for (int& weight : weights) weight = std::max(weight, 0);
    return weights;
}

}  // namespace

EmitController::EmitController(const Level& level, const std::vector<LevelsEmitOrder::Row>& order,
    ILevelManager& manager, bool editorMode) {
    bool hard = false;
    bool easy = false;
    if (!editorMode) {
        const int number = manager.GetCurrentLevel();
        const int attempt = std::clamp(manager.LevelAttept(), 1, 10);
        const auto saysEasy = [](const LevelsEmitOrder::Row& row, int at) {
            return static_cast<std::size_t>(at) <= row.emitNumber.size() &&
                   row.emitNumber[static_cast<std::size_t>(at - 1)] == 2;
        };
        const auto last = std::find_if(
            order.rbegin(), order.rend(), [&](const auto& row) { return row.fromLevel <= number; });
        easy = last != order.rend() && saysEasy(*last, attempt);
        if (level.useHardChance) {
            hard = true;
            easy = false;
        }
        // A player doesn't get the hard chances if he has had the easier ones in this or an earlier attempt.
        for (int earlier = 1; earlier <= attempt && !easy; ++earlier)
            for (std::size_t i = order.size(); i-- > 0 && !easy;) {
                if (order[i].toLevel < number || !saysEasy(order[i], earlier)) continue;
                if (hard) {
                    logWarning("EmitController useChance3 but setting it to false. i {} emitOrder[i].toLevel "
                               "{} emitOrder[i].fromLevel {}",
                        i, order[i].toLevel, order[i].fromLevel);
                    manager.ReportHardEmitToEasy(number, earlier);
                    manager.ReportNonFatal("Player had Hard Emit, Dropped to Easy",
                        fmt::format("Player had hard emit, dropped to easy. levelId: {} replayCheck {}",
                            number, earlier));
                }
                easy = true;
                hard = false;
            }
    }
    const bool hasHard = level.init3Chance && level.emit3Chance && level.max3Chance;
    const auto choose = [&](const Chances& base, const Chances& second, const Chances& third) {
        return weightsOf(hard && hasHard ? third : easy && second ? second : base);
    };
    m_initChance = choose(level.initChance, level.init2Chance, level.init3Chance);
    m_emitChance = choose(level.emitChance, level.emit2Chance, level.emit3Chance);
    m_maxAmount = choose(level.maxChance, level.max2Chance, level.max3Chance);
    std::ranges::replace(m_maxAmount, 0, noLimit);
    m_difficulty = easy ? Difficulty::Easey : hard ? Difficulty::Hard : Difficulty::Regular;
    logDebug("EmitController useChance2: {} useChance3 {}", easy, hard);
    createRandLadder(m_initChance, m_randInitLadder);
    createRandLadder(m_emitChance, m_randEmitLadder);
}

// Makes a ladder for random draws: each kind begins where the shares of the kinds before it end.
void EmitController::createRandLadder(const Weights& weights, Ladder& ladder) {
    ladder.clear();
    float sum = 0;
    for (int weight : weights) sum += static_cast<float>(weight);
    float total = 0;
    for (std::size_t chance = 0; chance < weights.size(); ++chance) {
        if (weights[chance] == 0) continue;
        ladder.push_back({total, ChanceTypeToPieceType(static_cast<EChanceType>(chance))});
        total += static_cast<float>(weights[chance]) / sum;
    }
}

EPieceType EmitController::draw(Quorb::Board& board, const Ladder& ladder) {
    const auto number = static_cast<float>(board.random().nextDouble());
    const auto step = std::find_if(
        ladder.rbegin(), ladder.rend(), [number](const EmitStep& s) { return s.thresh <= number; });
    return step == ladder.rend() ? UNKNOWN : step->createType;
}

// Leaves out pieces that the board has enough of, and pieces that are ignored right now. True when this
// changed the weights.
bool EmitController::leaveOut(Quorb::Board& board, bool halvesCount) {
    bool changed = false;
    const auto drop = [&](int& weight) { changed |= std::exchange(weight, 0) != 0; };
    for (std::size_t chance = 0; chance < chanceCount; ++chance) {
        int count = board.countOf(static_cast<EChanceType>(chance));
        if (halvesCount && chance == static_cast<std::size_t>(EChanceType::CHANCE_WATERMELON))
            count += (board.countOf(EChanceType::CHANCE_WATERMELON_HALF) + 1) / 2;
        if (count >= m_maxAmount[chance]) drop(m_tmpChances[chance]);
    }
    for (EChanceType ignored : m_ignoreTypes) drop(at(m_tmpChances, ignored));
    return changed;
}

EPieceType EmitController::chooseRandPiece(
    Quorb::Board& board, const Weights& weights, const Ladder& ladder) {
    m_tmpChances = weights;
    const bool changed = leaveOut(board, true);
    if (changed) createRandLadder(m_tmpChances, m_tmpLadder);
    const Ladder& used = changed ? m_tmpLadder : ladder;
    const EPieceType type = draw(board, used);
    if (!used.empty()) return type;
    if (!std::exchange(m_saidEmpty, true)) logError("Did not find piece in ladder? (bug)");
    return BALL_EMPTY;
}

EPieceType EmitController::ChooseInitialRandTile(Quorb::Board& board) {
    return chooseRandPiece(board, m_initChance, m_randInitLadder);
}
EPieceType EmitController::ChooseEmitRandTile(Quorb::Board& board) {
    return chooseRandPiece(board, m_emitChance, m_randEmitLadder);
}

EPieceType EmitController::ChooseEmitRandColor(Quorb::Board& board) {
    m_tmpChances = m_emitChance;
    std::fill(m_tmpChances.begin() + int(EChanceType::CHANCE_BALL_ORANGE) + 1, m_tmpChances.end(), 0);
    leaveOut(board, false);
    createRandLadder(m_tmpChances, m_tmpLadder);
    return draw(board, m_tmpLadder);
}

void EmitController::LimitDroppersByGoals(const Quorb::Goals& goals) {
    int& limit = at(m_maxAmount, EChanceType::CHANCE_DROPPER);
    for (const Quorb::Goal& goal : goals)
        if (goal.type == DROPPER) limit = std::min(limit, goal.count.Value() - goal.currentAmount.Value());
}

bool EmitController::HasType(EPieceType type) const {
    const auto has = [type](const Ladder& ladder) {
        return std::ranges::find(ladder, type, &EmitStep::createType) != ladder.end();
    };
    return has(m_randEmitLadder) || has(m_randInitLadder);
}
