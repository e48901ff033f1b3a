#include "level/LevelTexts.h"

#include "Board.h"
#include "Feature.h"
#include "Visit.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "content/AssetManager.h"
#include "level/LevelManager.h"
#include "text/Text.h"
#include "widgets/LocalizationManager.h"

namespace {
constexpr std::string_view PIECES_NAMES_AND_TUTOTIAL_TEXT = "Assets/Bundles/ItemsNamesAndTutorialText.json";

// What the player does with each kind of goal. The kinds that aren't listed are collected.
constexpr std::pair<EPieceType, std::string_view> goalTexts[] = {
    {STATIC_BLOCK_1, "Break {0} {1}"},
    {STATIC_BLOCK_4_HIT_1, "Break {0} {1}"},
    {ICE, "Break {0} {1}"},
    {COLOR_BLOCK, "Break {0} {1}"},
    {SAND, "Clear {0} {1}"},
    {EXPENDING_BLOCKER, "Clear {0} {1}"},
    {COBWEB, "Clear {0} {1}"},
    {STATE_GROUP_BLOCKER_GOAL, "Clear {0} {1}"},
    {CAGE, "Open {0} {1}"},
    {LOCK_UNLOCK_BLOCK_GOAL, "Open {0} {1}"},
    {EPieceType::LINE_1_ROCKET_EITHER, "Set off {0} rockets"},
    {EPieceType::RECHARGEABLE, "Set off {0} Rainbow Pearls"},
};
std::string_view goalText(EPieceType goal) {
    const auto found = std::ranges::find(goalTexts, goal, &std::pair<EPieceType, std::string_view>::first);
    return found == std::end(goalTexts) ? "Collect {0} {1}" : found->second;
}

}  // namespace

void LevelText::start() {
    Text* shown = object().get<Text>();
    const LevelManager* level = LevelManager::of(scene());
    if (!shown)
        logError("{} has no text for {}", object().path(), type().name);
    else if (level)
        shown->setText(fillText(L::t(formatString), number(*level)));
}

int TextLevelIDData::number(const LevelManager& level) const {
    const Visit& visit = scene().shared<Visit>();
    return visit.place.empty() ? level.GetCurrentLevelForPlayerUI() : visit.level();
}

int MovesAmount::number(const LevelManager& level) const {
    const PurchaseData* offered = level.getCurrentPurchaseData();
    return offered ? offered->Amount : 0;
}

int PlayOnTextController::number(const LevelManager& level) const {
    const PurchaseData* offered = level.getCurrentPurchaseData();
    return offered ? offered->Cost : 0;
}

void LevelObjective::start() {
    for (const Ref<Image>& picture : ImageGoals)
        if (picture) picture->object().parent()->setActive(false);
    LevelManager* level = LevelManager::of(scene());
    Quorb::Board* board = level ? level->board() : nullptr;
    if (!board) return;
    const auto names = balanceFrom<std::vector<PieceTutorialData>>(
        level->game().assetManager.GetDynamicTextAsset(std::string(PIECES_NAMES_AND_TUTOTIAL_TEXT)))
                           .value_or(std::vector<PieceTutorialData>());
    const std::size_t shown =
        std::min({ImageGoals.size(), TextGoals.size(), std::size_t(board->goals().size())});
    for (std::size_t i = 0; i < shown; ++i) {
        const Quorb::Goal& goal = board->goals()[static_cast<int>(i)];
        if (!ImageGoals[i] || !TextGoals[i]) continue;
        ImageGoals[i]->object().parent()->setActive(true);
        ImageGoals[i]->setSprite(level->templates().pictureOfGoal(goal.type));
        ImageGoals[i]->setKeepsAspect(true);
        const auto named = std::ranges::find(
            names, ObjectsProvider::getIngameTypeByGoalType(goal.type), &PieceTutorialData::pieceType);
        const std::string name = named == names.end() ? "" : L::t(named->InGameName);
        TextGoals[i]->setText(fillText(L::t(goalText(goal.type)), goal.count.Value(), name));
    }
}
