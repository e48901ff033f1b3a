#include "model/Numbers.h"

#include "model/Editor.h"

#include <algorithm>
#include <cmath>
#include <numeric>

using enum EPieceType;

namespace {

constexpr ChanceCollection::Column chanceColumns[] = {
    {"First fill", &Level::initChance, &Level::initChance},
    {"Refill", &Level::emitChance, &Level::emitChance},
    {"At most", &Level::maxChance, &Level::maxChance},
    {"First fill", &Level::init2Chance, &Level::initChance},
    {"Refill", &Level::emit2Chance, &Level::emitChance},
    {"At most", &Level::max2Chance, &Level::maxChance},
    {"First fill", &Level::init3Chance, &Level::initChance},
    {"Refill", &Level::emit3Chance, &Level::emitChance},
    {"At most", &Level::max3Chance, &Level::maxChance},
};

// `number` is the chance of a kind in the list `first`. Returns the chance that makes the kind as frequent
// in `list`.
int asOftenAs(int number, std::size_t kind, ChanceCollection::Weights first, ChanceCollection::Weights list) {
    constexpr double most = 9999;  // the largest number that fits into a field
    first[kind] = list[kind] = 0;
    const double all = std::reduce(first.begin(), first.end()), here = std::reduce(list.begin(), list.end());
    return all == 0 || here == 0 ? number : static_cast<int>(std::min(std::ceil(number * here / all), most));
}

}  // namespace

// ---- Goals --------------------------------------------------------------------------------------

void GoalsProperty::FromLevel(const Level& level) {
    Reset();
    moves = level.turnsMax;
    for (const Goal& goal : level.goals.value_or(std::vector<Goal>())) {
        if (const GoalKind* kind = goalKindOf(goal.type))
            counts[static_cast<std::size_t>(kind - goalKinds().data())] = goal.count;
    }
}

void GoalsProperty::ToLevel(Level& level) const {
    std::vector<Goal> others = level.goals.value_or(std::vector<Goal>());
    std::erase_if(others, [](const Goal& goal) { return goalKindOf(goal.type) != nullptr; });
    level.timeMax = 0;
    level.turnsMax = moves;
    level.goals.emplace();
    for (std::size_t kind = 0; kind < counts.size(); ++kind)
        if (counts[kind] > 0) level.goals->push_back({goalKinds()[kind].goal, counts[kind]});
    level.goals->insert(level.goals->end(), others.begin(), others.end());
}

void GoalsProperty::Reset() { std::ranges::fill(counts, 0); }

int GoalsProperty::CalculateBlockerGoalCount(const Quorb::Editor& editor, const GoalKind& goal) {
    int count = 0;
    editor.eachPiece([&](Point, const Quorb::Editor::Piece& piece) {
        const ElementRule& rule = elementRule(piece.type);
        if (goal.counts(piece.type)) count += rule.leafGoal == goal.goal ? std::max(rule.leaves, 1) : 1;
    });
    return count;
}

// ---- Chances ------------------------------------------------------------------------------------

std::span<const ChanceCollection::Column> ChanceCollection::columns() { return chanceColumns; }

void ChanceCollection::type(std::size_t column, std::size_t kind, int number) {
    constexpr std::size_t limits = 2;  // the column of limits, where 0 doesn't remove a kind
    const Weights before = numbers[column];
    numbers[column][kind] = number;
    if (column >= listsOfSet) return;
    const bool comesOrGoes = column != limits && (before[kind] == 0) != (number == 0);
    for (std::size_t other = column + listsOfSet; other < numbers.size(); other += listsOfSet) {
        Weights& weights = numbers[other];
        if (weights == before)
            weights[kind] = number;
        else if (comesOrGoes)
            weights[kind] = asOftenAs(number, kind, before, weights);
    }
}

void ChanceCollection::FromLevel(const Level& level) {
    Reset();
    for (std::size_t column = 0; column < numbers.size(); ++column) {
        const Chances& own = level.*columns()[column].list;
        const std::vector<int> list =
            (own ? own : level.*columns()[column].otherwise).value_or(std::vector<int>());
        for (std::size_t kind = 0; kind < kinds && kind + 1 < list.size(); ++kind)
            numbers[column][kind] = list[kind + 1];
    }
    replaysForChance2 = level.replaysForChance2;
}

void ChanceCollection::ToLevel(Level& level) const {
    for (std::size_t column = 0; column < numbers.size(); ++column) {
        Chances& list = level.*columns()[column].list;
        list = {0};
        list->insert(list->end(), numbers[column].begin(), numbers[column].end());
    }
    level.replaysForChance2 = replaysForChance2;
}

void ChanceCollection::Reset() {
    for (auto& column : numbers) column.fill(0);
}

int ChanceCollection::defaultSecondChanceCount(int levelNumber) {
    struct Step {
        int upTo, count;
    };
    for (const auto& [upTo, count] :
        {Step{200, 3}, Step{400, 4}, Step{500, 5}, Step{600, 6}, Step{800, 7}, Step{999, 8}})
        if (levelNumber <= upTo) return count;
    return 9;
}

// ---- Power-ups ----------------------------------------------------------------------------------

void PowerUpsProp::FromLevel(const Level& level) {
    for (const PowerUp& rule : level.powerUps.value_or(std::vector<PowerUp>())) {
        const auto kind = std::ranges::find(kinds, rule.type);
        if (kind == kinds.end()) continue;
        pieces[static_cast<std::size_t>(kind - kinds.begin())] = rule.pieces;
        fill[static_cast<std::size_t>(kind - kinds.begin())] = rule.fill;
    }
}

void PowerUpsProp::ToLevel(Level& level) const {
    level.powerUps.emplace();
    for (std::size_t kind = 0; kind < kinds.size(); ++kind)
        level.powerUps->push_back({kinds[kind], pieces[kind], fill[kind]});
}
