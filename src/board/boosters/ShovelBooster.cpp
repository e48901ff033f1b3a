#include "boosters/ShovelBooster.h"

#include "Board.h"
#include "collectors/SuperColorRocket.h"
#include "powerups/PowerUpPieces.h"
#include "powerups/RechargeableBooster.h"

namespace Boosters {

namespace {

bool isFreeChibi(const Slot& slot) {
    const Piece* piece = slot.m_filledWith;
    return piece && piece->m_type == EPieceType::RECHARGEABLE && !piece->hasBlockingQuorbLayers();
}

std::shared_ptr<RechargeableBooster> armed(const Slot& chibi) {
    return std::make_shared<RechargeableBooster>(static_cast<PowerUpPiece&>(*chibi.m_filledWith));
}

}  // namespace

bool ShovelBooster::canStrike(const Slot& slot) const {
    const Piece* piece = slot.m_filledWith;
    if (!piece || slot.HasCrystalLayer() || slot.HasPinmapNoPins()) return false;
    if (piece->m_type == EPieceType::RECHARGEABLE &&
        GetRandomUnblockedBallPieces(m_board) == EPieceType::UNKNOWN)
        return false;
    return !SuperColorRocket::IsSuperColorRocketOrSatellit(*piece) &&
           (piece->hasPick() || piece->hasBlockingQuorbLayers());
}

bool ShovelBooster::TryActivate(Slot*& slot) {
    if (!canStrike(*slot)) return false;
    if (OnStrike) OnStrike();
    const float hitsAfter = m_board.draw().StrikeWithShovel(*slot, Kind());
    m_board.draw().PlayDelayedSound(SOUND_EVENTS::SOUND_EVENTS_SHOVELBOOSTER_HIT, hitsAfter / 2);
    m_board.later(hitsAfter, [self = shared_from_this(), slot] {
        self->strike(*slot);
        if (self->OnActivate) self->OnActivate();
        self->m_board.boosters().OnBoosterActionComplete();
    });
    return true;
}

float ShovelBooster::hitKey() const { return static_cast<float>(m_board.times().GetTime()); }

void ShovelBooster::strike(Slot& slot) {
    if (slot.m_filledWith && slot.m_filledWith->m_type == EPieceType::RECHARGEABLE)
        ApplyChibiHitByShovel(slot);
    else
        ApplyHitByShovel(slot, hitKey());
}

void ShovelBooster::ApplyHitByShovel(Slot& slot, float key) {
    if (!slot.m_filledWith || slot.IsUnderBlanket() || slot.hitLayer()) return;
    if (slot.m_filledWith && slot.m_filledWith->pick(key)) slot.removeFilled();
}

void ShovelBooster::ApplyChibiHitByShovel(Slot& slot) {
    if (!isFreeChibi(slot)) {
        if (!slot.hitLayer() && slot.m_filledWith && slot.m_filledWith->hit(nullptr, -1)) slot.removeFilled();
    } else if (const EPieceType color = GetRandomUnblockedBallPieces(slot.m_board);
               color != EPieceType::UNKNOWN) {
        armed(slot)->Activate(color);
    }
}

void LegendaryShovelBooster::strike(Slot& slot) {
    Quorb::IDraw& draw = m_board.draw();
    draw.showEffect(ExtraItem::LEGENDARY_SHOVEL_QUORB_FX, slot.m_coord);
    draw.holdForSuperHit(m_board.settings().LegendaryQuorbEffectDelay);

    std::vector<Slot*> chibis, others;
    for (float x = -1; x <= 1; ++x)
        for (float y = -1; y <= 1; ++y)
            if (Slot* cell = m_board.grid().at(slot.m_coord + Vec2{x, y}); cell && cell->m_filledWith)
                (isFreeChibi(*cell) ? chibis : others).push_back(cell);
    if (joinChibis(chibis)) return;

    const float key = hitKey();
    for (Slot* cell : others) ApplyHitByShovel(*cell, key);
    // The second chibi goes off at once. The others wait, and then go off one after another.
    for (std::size_t i = 0; i < chibis.size(); ++i)
        if (i == 1)
            ApplyChibiHitByShovel(*chibis[i]);
        else if (chibis[i]->m_filledWith)
            m_board.chibis().AddPendgingChibisToActivate(*chibis[i]->m_filledWith);
}

// Two chibis that touch go off together, and nothing else is struck.
bool LegendaryShovelBooster::joinChibis(std::span<Slot* const> chibis) const {
    for (const Slot* chibi : chibis)
        for (Slot* other : chibis)
            if (other != chibi && Slot::areAdjacent(*chibi, *other)) return armed(*chibi)->TryActivate(other);
    return false;
}

}  // namespace Boosters
