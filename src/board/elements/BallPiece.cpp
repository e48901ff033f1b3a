#include "elements/BallPiece.h"

#include "Board.h"
#include "catalogue/FallingTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <algorithm>

using enum EPieceType;

// ---- Colour tiles -------------------------------------------------------------------------------

BallPiece::BallPiece(Quorb::Board& board, EPieceType color) : Piece(board, color) {
    if (board.IsBlocked(color)) setBlocked(true);
    makeIcon();
}

void BallPiece::makeIcon() {
    m_icon = GetDefaultIcon();
    m_iconSprite = m_board.draw().CreateIconForBallPiece(m_icon, m_sprite);
}

void BallPiece::SetIcon(IconType icon) {
    if (std::exchange(m_icon, icon) != icon) m_board.draw().ChangeIcon(m_iconSprite, icon);
}

bool BallPiece::click() { return !m_blocked && m_inSlot && m_inSlot->checkAndQuorb(); }

bool BallPiece::quorb(Piece* trigger) {
    RemoveBallPieceWithEffect(trigger);
    return true;
}

bool BallPiece::powupActivate(Piece* trigger, EDirection) {
    RemoveBallPieceWithEffect(trigger);
    if (!m_blocked) popLayers(trigger);
    return true;
}

bool BallPiece::hit(Piece* trigger, float) {
    if (m_inSlot && m_inSlot->HasCrystalLayer()) return false;
    RemoveBallPieceWithEffect(trigger);
    popLayers(nullptr);
    return true;
}

void BallPiece::popLayers(Piece* trigger) {
    if (m_inSlot) m_inSlot->removeLayersIf([trigger](Piece& layer) { return layer.aboveQuorb(trigger); });
}

// A tile counts only once: for a blanket, otherwise for a rocket, otherwise for a goal of the level. A tile
// that gathers into a new power-up has been counted already.
void BallPiece::RemoveBallPieceWithEffect(Piece* trigger) {
    m_board.levelManager().OnPieceRemove(*this, trigger);
    if (ContainsMusicalNote) collectNote();
    if (m_underPlacePowerUpEffect) return;
    if (const int blanket = m_board.blankets().GetBlanketForGoalPiece(*this); blanket != -1)
        m_board.blankets().RemoveBlanketGoalPieceWithEffect(blanket, *this, trigger);
    else if (const int rocket = m_board.rockets().GetSuperColorRocketForGoalPiece(*this); rocket != -1)
        m_board.rockets().RemoveSuperColorRocketGoalPieceWithEffect(rocket, *this, trigger);
    else
        m_board.RemovePieceWithEffect(*this, trigger, true);
}

void BallPiece::collectNote() {
    const int goal = m_board.goals().GetGoalIdx(MUSICAL_NOTE_GOAL);
    if (goal == -1) return;
    m_board.draw().AddCollectGoalAnimation(*this, goal, MUSICAL_NOTE_GOAL);
    m_board.goals().increaseGoal(goal);
}

void BallPiece::setBlocked(bool blocked) {
    m_blocked = blocked;
    m_board.draw().SetBlocked(blocked, *this);
}

// Draws the next colour now, before anything else draws from the generator. It is shown at the next
// quiet moment.
void BallPiece::changeOnTurn() {
    if (!isChangeable()) return;
    EmitController& emitter = m_board.emitter();
    const auto excluded = [this](EPieceType color) { return color == m_type || m_board.IsBlocked(color); };
    for (EPieceType color = BALL_RED; color <= BALL_ORANGE; color = color + 1)
        if (excluded(color)) emitter.AddIgnoreType(color);
    m_nextType = emitter.ChooseEmitRandColor(m_board);
    for (EPieceType color = BALL_RED; color <= BALL_ORANGE; color = color + 1)
        if (excluded(color)) emitter.RemoveIgnoreType(color);
}

void BallPiece::ChangeColor() {
    const EPieceType next = std::exchange(m_nextType, UNKNOWN);
    if (next == UNKNOWN || !m_sprite || !m_inSlot)
        return;  // there was no other colour, or the tile has left the board
    Quorb::IDraw& draw = m_board.draw();
    m_type = next;
    const ViewObject oldSprite = std::exchange(m_sprite, draw.objAlloc(m_type, -1, -1));
    makeIcon();
    setTruePosition();
    if (ContainsMusicalNote) draw.ReplaceParentOfMusicalNote(oldSprite, m_sprite);
    draw.AddInOutFadeObjects(oldSprite, m_sprite, m_iconSprite);
    setBlocked(m_board.IsBlocked(m_type));
}

// ---- Tiles that change colour -------------------------------------------------------------------

BallChangeablePiece::BallChangeablePiece(Quorb::Board& board, EPieceType color) : BallPiece(board, color) {
    SetIcon(GetDefaultIcon());
}

IconType BallChangeablePiece::GetDefaultIcon() const {
    return static_cast<IconType>(int(IconType::BALL_CHANGEABLE_RED) + (m_type - BALL_RED));
}

EPieceType BallChangeablePiece::getGoalType() const { return BALL_CHANGEABLE_RED + (m_type - BALL_RED); }

void BallChangeablePiece::removeFromSlot(bool unregister) {
    if (unregister) m_board.playThrottled(SOUND_EVENTS_BALL_CHANGEABLE_REMOVE_SOUND);
    BallPiece::removeFromSlot(unregister);
}

// ---- Charged tiles ------------------------------------------------------------------------------

namespace {

// Pops at most one group in a step, because each pop changes the board for the next group.
class ChargedTiles final : public ElementFamily {
public:
    static constexpr FamilyPlace place = FamilyPlace::chargedTiles;
    explicit ChargedTiles(Quorb::Board& board) : m_board(board) {}

    void whenQuiet() override {
        for (Slot* slot : m_board.grid().slots()) {
            Piece* const piece = slot->m_filledWith;
            if (!piece || !piece->isBall() || piece->getGoalType() != CHARGED_TILE_GOAL ||
                slot->isCovered() || m_board.IsBlocked(piece->m_type) || slot->isBlockingClick())
                continue;
            if (m_board.CheckAnimationInProgress() || static_cast<ChargedTile*>(piece)->Activate()) return;
        }
    }

private:
    Quorb::Board& m_board;
};

}  // namespace

ChargedTile::ChargedTile(Quorb::Board& board, EPieceType type)
    : BallPiece(board, BALL_RED + (type - CHARGED_TILE_RED)) {
    board.family<ChargedTiles>();
    board.draw().addChargedGlow(m_sprite);
}

bool ChargedTile::Activate() {
    if (isBlocked() || m_animationInProcess || !m_inSlot) return false;
    const std::vector<Slot*> group = m_inSlot->checkAndQuorb1();
    if (group.empty()) return false;
    constexpr float popsAfter = 0.15f;
    m_animationInProcess = true;
    for (const Slot* slot : group) m_board.draw().showChargedPop(slot->m_filledWith->m_sprite);
    m_board.later(popsAfter, [this] {
        m_animationInProcess = false;
        // The group may have lost tiles meanwhile, so it is looked for again.
        if (m_inSlot) m_inSlot->checkAndQuorb();
    });
    return true;
}

void ChargedTile::removeFromSlot(bool unregister) {
    if (unregister) m_board.playThrottled(SOUND_EVENTS_CHARGED_TILE);
    BallPiece::removeFromSlot(unregister);
}

void addColorTiles(PieceFactory& factory) {
    factory.add(BALL_RED, BALL_ORANGE, makePiece<BallPiece>);
    factory.add(BALL_CHANGEABLE, [](Quorb::Board& board, EPieceType) -> std::unique_ptr<Piece> {
        const EPieceType color = board.emitter().ChooseEmitRandColor(board);
        return std::make_unique<BallChangeablePiece>(board, color == UNKNOWN ? BALL_RED : color);
    });
    factory.add(BALL_CHANGEABLE_RED, BALL_CHANGEABLE_ORANGE,
        [](Quorb::Board& board, EPieceType type) -> std::unique_ptr<Piece> {
            return std::make_unique<BallChangeablePiece>(board, BALL_RED + (type - BALL_CHANGEABLE_RED));
        });
    factory.add(CHARGED_TILE_RED, CHARGED_TILE_ORANGE, makePiece<ChargedTile>);
}
