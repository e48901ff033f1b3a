#include "events/ChestBoostersReward.h"

#include "Board.h"
#include "Engine.h"
#include "level/LevelManager.h"
#include "level/StockBooster.h"
#include "player/Chest.h"
#include "player/ids/BoosterIds.h"
#include "ui/Image.h"
#include "ui/Text.h"
#include "widgets/Goods.h"

using enum EPieceType;

namespace {

// The pieces that a reward puts on the board. They come only once, whatever its amount.
std::vector<EPieceType> piecesOf(WhiteboardPredefinedId reward) {
    if (reward == IMMIDIATE_SINGLE_BOMB) return {DIAMOND_5};
    if (reward == IMMIDIATE_SINGLE_ROCKET) return {LINE_1_ROCKET_EITHER};
    for (const StockBooster& booster : stockBoosters())
        if (booster.chosenBeforeLevel && booster.inChest == reward) return booster.pieces;
    return {};
}

}  // namespace

bool ChestBoostersReward::canHold(WhiteboardPredefinedId reward) {
    return reward == IMMIDIATE_MOVES_COUNT || !piecesOf(reward).empty();
}

ChestBoostersReward::ChestBoostersReward(LevelManager& level, const Chest& rewardChest)
    : IPopup(level.game().assetManager), m_level(level), m_requiredValue(rewardChest.requiredValue) {
    for (const auto& [reward, amount] : rewardChest.rewards) {
        if (reward == IMMIDIATE_MOVES_COUNT) m_moves += amount;
        std::ranges::copy(piecesOf(reward), std::back_inserter(m_boosters));
    }
}

void ChestBoostersReward::Show() {
    const SceneObject* popup = IPopup::open("Assets/Bundles/popup/RewardWinStreak", {});
    SceneObject* chest = popup ? popup->find(fmt::format("GameObjectChest0{}", m_requiredValue)) : nullptr;
    if (chest) open(*chest);
    m_level.game().engine.tweens.call(
        chest ? m_animationTime + m_moveTime : 0,
        [this] { OnResult({ChestBoostersRewardResultEventArg::Action::Close}); }, this);
    m_level.board()->addReplaceBoosters(m_boosters, m_cells);
    if (m_moves > 0) m_level.board()->ending().addMoveTime(m_moves);
}

void ChestBoostersReward::open(SceneObject& chest) {
    chest.setActive(true);
    const std::vector<ChestRewardObjects*> pictures = chest.getAllBelow<ChestRewardObjects>();
    const bool chibi = std::ranges::count(pictures, RECHARGEABLE, &ChestRewardObjects::type) > 0;
    Quorb::Board& board = *m_level.board();
    DrawnBoard* const view = m_level.boardView();
    const std::vector<Slot*> cells = board.refill().getOptionalSlotsToPopuplateWithNewPiece(
        static_cast<int>(pictures.size()), {.isPreBooster = true, .avoidNearChibi = chibi});
    for (const ChestRewardObjects* picture : pictures) {
        SceneObject& object = picture->object();
        if (picture->movesReward && m_moves > 0) {
            if (Text* amount = object.getBelow<Text>())
                amount->setText(Goods::amountText(IMMIDIATE_MOVES_COUNT, m_moves));
            fly(
                object, [view, &object] { view->AnimateMovesReward(object, m_moveTime); },
                [&board] { board.turns().drawMoveTime(); });
        }
        if (m_cells.size() == cells.size()) break;
        const auto booster = std::ranges::find(m_boosters, picture->type);
        if (booster == m_boosters.end()) continue;
        m_boosters.erase(booster);
        Slot& cell = *cells[m_cells.size()];
        m_cells.push_back(&cell);
        fly(
            object, [view, &object, &cell] { view->AnimateTransformToSlot(cell, object, m_moveTime); },
            [&board, &cell, type = picture->type] { board.AddReplaceBooster(type, cell); });
    }
}

// Lets a prize fly from the chest to the board once the player has seen it. Calls `start` when the prize
// leaves the chest, and `land` when it arrives.
void ChestBoostersReward::fly(SceneObject& picture, std::function<void()> start, std::function<void()> land) {
    Tweens& tweens = m_level.game().engine.tweens;
    tweens.call(
        m_animationTime,
        [&picture, start = std::move(start)] {
            if (Image* behind = picture.parent()->get<Image>()) behind->setEnabled(false);
            start();
        },
        &picture);
    tweens.call(m_animationTime + m_moveTime, std::move(land), m_level.board());
}

void ChestPrizeParticlesActivator::start() {
    const Image* prize = object().get<Image>();
    if (Particles && prize && prize->sprite()) Particles->setActive(true);
}
