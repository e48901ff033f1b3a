#include "view/HeadlessView.h"

#include "Board.h"

namespace {

// Durations in seconds: the chibi meter fills up from empty, one chibi takes its tiles, two chibis hit the
// whole board.
constexpr float fullMeter = 0.5f;
constexpr float rayLasts = 0.4f, nextRayAfter = 0.02f;
constexpr float superEffectLasts = 1.7f;

ViewObject takeObject(Piece& piece) { return std::exchange(piece.m_sprite, {}); }

}  // namespace

void HeadlessView::show(Quorb::Board& board) {
    m_board = &board;
    m_pacer.emplace(board, m_manager, m_clock);
}

void HeadlessView::later(Seconds delay, std::function<void()> call) {
    m_tweens.call(delay, std::move(call), m_board);
}

// ---- Objects ------------------------------------------------------------------------------------

ViewObject HeadlessView::objAlloc(EPieceType, float, float) { return {++m_lastObject}; }
ViewObject HeadlessView::objAlloc(ExtraItem, float, float, float) { return {++m_lastObject}; }
void HeadlessView::objHideAndDealloc(ViewObject& object, bool) { object = {}; }
ViewObject HeadlessView::takeLeaf(ViewObject, int) { return {++m_lastObject}; }

void HeadlessView::fly(Piece&, ViewObject, const Flight& flight, std::function<void()> onLanded) {
    if (onLanded) later(flight.after + flight.over, std::move(onLanded));
}

void HeadlessView::MoveShuffle(
    Piece&, float, float, float, float duration, std::function<void()> onPieceLanded) {
    later(duration, std::move(onPieceLanded));
}

// ---- Removal ------------------------------------------------------------------------------------

float HeadlessView::RemovePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx) {
    const Seconds shownAfter = m_pacer->removal(piece, trigger, goalIdx != -1);
    takeObject(piece);
    return static_cast<float>(shownAfter);
}

void HeadlessView::DestroyAndCollectPieceWithDelay(Piece& piece, float delay, int) {
    m_pacer->goalFlight(delay);
    takeObject(piece);
}

void HeadlessView::AddCollectGoalAnimation(Piece&, int, EPieceType) { m_pacer->goalFlight(0); }

void HeadlessView::ReplacePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx, Piece&) {
    m_pacer->removal(piece, trigger, goalIdx != -1);
    takeObject(piece);
}

void HeadlessView::RemoveMovesGivingPieceWithEffect(Piece& piece, Piece* trigger) {
    m_pacer->removal(piece, trigger, true);
    takeObject(piece);
}

float HeadlessView::RemoveBlanketGoalPiece(Piece& piece, Piece* trigger, int) {
    takeObject(piece);
    return static_cast<float>(m_pacer->collection(piece, trigger));
}

float HeadlessView::RemoveSuperColorRocketGoalPiece(Piece& piece, Piece* trigger, int) {
    takeObject(piece);
    return static_cast<float>(m_pacer->collection(piece, trigger));
}

float HeadlessView::GeteffectDelay(Piece& piece, Piece* trigger) {
    return static_cast<float>(m_pacer->getEffectDelay(piece, trigger));
}

// ---- Power-ups ----------------------------------------------------------------------------------

void HeadlessView::StartPowerupEffect(Piece& powerUp, Piece* trigger, int, bool) {
    m_pacer->StartPowerupEffect(powerUp, trigger);
}
void HeadlessView::EndPowerupEffect(Piece& powerUp) { m_pacer->EndPowerupEffect(powerUp); }

void HeadlessView::AddPlacePowerUpEffect(Slots group, Slot& tapped, EPieceType) {
    constexpr float meet = animationTimes.goOutTime + animationTimes.gatherToCenterTime;
    int number = 0;
    for (Slot* slot : group) {
        const Gathered counted = countGathered(*slot->m_filledWith, meet);
        showGathering(takeObject(*slot->m_filledWith), tapped, number++, counted);
    }
    m_pacer->gathering();
}

void HeadlessView::AddBoosterEffect(Piece&, ViewObject, int number, int) { m_pacer->boosterFlight(number); }

// ---- Chibis -------------------------------------------------------------------------------------

bool HeadlessView::RechargingClosed() const {
    constexpr int firstLevelWithMeter = 4;
    return m_pacer->isWon() || m_manager.GetCurrentLevel() < firstLevelWithMeter;
}

void HeadlessView::StartChibiPositioningAnimations(Slots targets) {
    m_pacer->noteChibisComing(true);
    placeChibi({targets.begin(), targets.end()}, 0);
}

// Chibis come one after another: the meter fills up, then the chibi flies to its cell.
void HeadlessView::placeChibi(std::vector<Slot*> targets, int number) {
    const float fills = fullMeter * std::max(1 - std::exchange(m_meterShows, 0.f), 0.f);
    meterFills(fills);
    later(fills, [this, targets = std::move(targets), number] {
        m_board->chibis().PositionChibiInSlot(*targets[static_cast<std::size_t>(number)], number);
        later(animationTimes.rechargableMoveTime, [this, targets, number] {
            m_board->OnSlotsVisualChanged();
            const bool moreFollow = number + 1 < static_cast<int>(targets.size());
            if (moreFollow) return placeChibi(targets, number + 1);
            m_pacer->noteChibisComing(false);
            m_meterShows = m_board->chibis().GetChibiFillValue() / 100;
            chibisPlaced();
        });
    });
}

void HeadlessView::AddRechargableEffect(Piece& chibi, ViewObject, int) {
    later(animationTimes.rechargableMoveTime, [this, slot = chibi.m_inSlot] {
        if (const auto tell = std::exchange(m_firstChibi, nullptr)) tell(*slot);
    });
}

void HeadlessView::ActivateChibiEffect(
    Slot& chibi, Slots tiles, EPieceType color, std::shared_ptr<BoosterActivator> activator) {
    m_pacer->noteChibiRay(true);
    later(rayLasts + nextRayAfter * static_cast<float>(tiles.size()),
        [this, &chibi, color, activator, targets = std::vector<Slot*>(tiles.begin(), tiles.end())] {
            m_pacer->noteChibiRay(false);
            chibiEffectEnds(SOUND_EVENTS_CHIBI_QUORB);
            activator->onActivationEffectEnd(chibi, targets, color);
        });
}

void HeadlessView::ActivateSuperChibiEffect(
    Slot& tapped, Slot&, Slots, std::shared_ptr<BoosterActivator> activator) {
    m_pacer->noteChibiRay(true);
    later(superEffectLasts, [this, &tapped, activator] {
        m_pacer->noteChibiRay(false);
        chibiEffectEnds(activator->superEffectSounds().ends);
        activator->onSuperActivationEffectEnd(tapped);
    });
}

float HeadlessView::StrikeWithShovel(Slot&, BoosterKind) {
    m_pacer->addAnimationTime(animationTimes.shovelStrikeTime);
    return animationTimes.shovelStrikeTime;
}

void HeadlessView::holdForSuperHit(float seconds) {
    m_pacer->noteSuperHit(true);
    later(seconds, [this] { m_pacer->noteSuperHit(false); });
}
