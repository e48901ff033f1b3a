#include "view/HeadlessView.h"

#include "Board.h"

namespace {

// Seconds: until the chibi meter has run full, and the effects of one chibi and of two.
constexpr float meterFills = 0.5f;
constexpr float rayLasts = 0.4f, nextRayAfter = 0.02f;
constexpr float superEffectLasts = 1.7f;

ViewObject takeObject(Piece& piece) { return std::exchange(piece.m_sprite, {}); }

}  // namespace

void HeadlessView::show(Quorb::Board& board) {
    board_ = &board;
    pacer_.emplace(board, manager_, clock_);
}

void HeadlessView::later(float delay, std::function<void()> call) {
    tweens_.call(delay, std::move(call), board_);
}

// ---- Objects -------------------------------------------------------------------------------------------------

ViewObject HeadlessView::objAlloc(EPieceType, float, float) { return {++lastObject_}; }
ViewObject HeadlessView::objAlloc(ExtraItem, float, float, float) { return {++lastObject_}; }
void HeadlessView::objHideAndDealloc(ViewObject& object, bool) { object = {}; }
ViewObject HeadlessView::takeLeaf(ViewObject, int) { return {++lastObject_}; }

void HeadlessView::MoveShuffle(
    Piece&, float, float, float, float duration, std::function<void()> onPieceLanded) {
    later(duration, std::move(onPieceLanded));
}

// ---- Removal -------------------------------------------------------------------------------------------------

float HeadlessView::RemovePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx) {
    const Seconds shownAfter = pacer_->removal(piece, trigger, goalIdx != -1);
    takeObject(piece);
    return static_cast<float>(shownAfter);
}

void HeadlessView::ReplacePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx, Piece&) {
    pacer_->removal(piece, trigger, goalIdx != -1);
    takeObject(piece);
}

void HeadlessView::RemoveMovesGivingPieceWithEffect(Piece& piece, Piece* trigger) {
    pacer_->removal(piece, trigger, true);
    takeObject(piece);
}

float HeadlessView::RemoveBlanketGoalPiece(Piece& piece, Piece* trigger, int) {
    takeObject(piece);
    return static_cast<float>(pacer_->collection(piece, trigger));
}

float HeadlessView::RemoveSuperColorRocketGoalPiece(Piece& piece, Piece* trigger, int) {
    takeObject(piece);
    return static_cast<float>(pacer_->collection(piece, trigger));
}

float HeadlessView::GeteffectDelay(Piece& piece, Piece* trigger) {
    return static_cast<float>(pacer_->getEffectDelay(piece, trigger));
}

// ---- Power-ups -----------------------------------------------------------------------------------------------

void HeadlessView::StartPowerupEffect(Piece& powerUp, Piece* trigger, int, bool) {
    pacer_->StartPowerupEffect(powerUp, trigger);
}
void HeadlessView::EndPowerupEffect(Piece& powerUp) { pacer_->EndPowerupEffect(powerUp); }

void HeadlessView::AddPlacePowerUpEffect(Slots group, Slot& tapped, EPieceType) {
    constexpr float meet = animationTimes.goOutTime + animationTimes.gatherToCenterTime;
    int number = 0;
    for (Slot* slot : group) {
        const Gathered counted = countGathered(*slot->m_filledWith, meet);
        showGathering(takeObject(*slot->m_filledWith), tapped, number++, counted);
    }
    pacer_->gathering();
}

void HeadlessView::AddBoosterEffect(Piece&, ViewObject, int number, int) { pacer_->boosterFlight(number); }

// ---- Chibis --------------------------------------------------------------------------------------------------

bool HeadlessView::RechargingClosed() const {
    constexpr int firstLevelWithMeter = 4;
    return pacer_->isWon() || manager_.GetCurrentLevel() < firstLevelWithMeter;
}

void HeadlessView::StartChibiPositioningAnimations(Slots targets) {
    pacer_->m_chibiPositioningAnimationIsActive = true;
    placeChibi({targets.begin(), targets.end()}, 0);
}

// One after another: the meter fills up, then the chibi flies to its cell.
void HeadlessView::placeChibi(std::vector<Slot*> targets, int number) {
    later(meterFills, [this, targets = std::move(targets), number] {
        board_->chibis().PositionChibiInSlot(*targets[static_cast<std::size_t>(number)], number);
        later(animationTimes.rechargableMoveTime, [this, targets, number] {
            board_->OnSlotsVisualChanged();
            const bool moreFollow = number + 1 < static_cast<int>(targets.size());
            if (moreFollow)
                placeChibi(targets, number + 1);
            else
                pacer_->m_chibiPositioningAnimationIsActive = false;
            chibiPlaced(moreFollow);
        });
    });
}

void HeadlessView::AddRechargableEffect(Piece& chibi, ViewObject, int) {
    later(animationTimes.rechargableMoveTime, [this, slot = chibi.m_inSlot] {
        if (const auto tell = std::exchange(firstChibi_, nullptr)) tell(*slot);
    });
}

void HeadlessView::ActivateChibiEffect(
    Slot& chibi, Slots tiles, EPieceType color, std::shared_ptr<BoosterActivator> activator) {
    pacer_->chibiRayActive = true;
    later(rayLasts + nextRayAfter * static_cast<float>(tiles.size()),
        [this, &chibi, color, activator, targets = std::vector<Slot*>(tiles.begin(), tiles.end())] {
            pacer_->chibiRayActive = false;
            chibiEffectEnds(false);
            activator->onActivationEffectEnd(chibi, targets, color);
        });
}

void HeadlessView::ActivateSuperChibiEffect(
    Slot& tapped, Slot&, Slots, std::shared_ptr<BoosterActivator> activator) {
    pacer_->chibiRayActive = true;
    later(superEffectLasts, [this, &tapped, activator] {
        pacer_->chibiRayActive = false;
        chibiEffectEnds(true);
        activator->onSuperActivationEffectEnd(tapped);
    });
}

float HeadlessView::StrikeWithShovel(Slot&, BoosterKind) {
    pacer_->addAnimationTime(animationTimes.shovelStrikeTime);
    return animationTimes.shovelStrikeTime;
}

void HeadlessView::holdForSuperHit(float seconds) {
    pacer_->m_superHitDelay = true;
    later(seconds, [this] { pacer_->m_superHitDelay = false; });
}
