#include "powerups/PowerUps.h"

#include "Board.h"
#include "catalogue/FallingTypes.h"
#include "collectors/SuperColorRocket.h"
#include "powerups/PowerUpPatterns.h"

using enum EPieceType;

void PowerUps::init(std::vector<PowerUp> rules, int width, int height) {
    m_powerUps = std::move(rules);
    const auto pattern = [this](EPieceType type) -> Pattern& {
        return m_powerUpPatterns[static_cast<std::size_t>(type - DIAMOND_5)];
    };
    PowUpPatterns::initDiamondCross(pattern(DIAMOND_5), 5);
    PowUpPatterns::initDiamondMask(pattern(DIAMOND_9), 11);
    PowUpPatterns::initHorLineMask(pattern(LINE_1_ROCKET_HORZ), width, 1);
    PowUpPatterns::initVerLineMask(pattern(LINE_1_ROCKET_VERT), height, 1);
    PowUpPatterns::initHorLineMask(pattern(LINE_3_ROCKET_HORZ), width, 3);
    PowUpPatterns::initVerLineMask(pattern(LINE_3_ROCKET_VERT), height, 3);
}

std::span<const Point> PowerUps::patternOf(EPieceType type) const {
    if (!isPowerUp(type)) return {};
    return m_powerUpPatterns[static_cast<std::size_t>(type - DIAMOND_5)];
}

// The text of a level may name any piece as the reward for a group. Only power-ups are given, since other
// pieces may need more room than the tapped cell.
EPieceType PowerUps::getMaxPowerUpByPieces(int pieces) const {
    const PowerUp* best = nullptr;
    for (const PowerUp& rule : m_powerUps)
        if (isPowerUp(rule.type) && rule.pieces <= pieces && (!best || rule.pieces > best->pieces))
            best = &rule;
    return best ? best->type : UNKNOWN;
}

int PowerUps::getChibiFillByType(EPieceType type) const {
    for (const PowerUp& rule : m_powerUps)
        if (rule.type == type || isIncludedIn(type, rule.type)) return rule.fill;
    return 0;
}

std::vector<Slot*> PowerUps::getActivePowerUpExistOnBoard() const {
    std::vector<Slot*> found;
    for (Slot* slot : m_board.grid().slots())
        if (slot->m_filledWith && isPowerUp(slot->m_filledWith->m_type) && !slot->isCovered() &&
            !slot->isBlockingClick() && slot->m_filledWith->canBeActivated())
            found.push_back(slot);
    return found;
}

// ---- Explosions ---------------------------------------------------------------------------------

void PowerUps::powerUpEffect(Piece& piece, Piece* trigger) {
    if (!piece.m_inSlot) return;
    Slot& center = *piece.m_inSlot;
    Quorb::IDraw& draw = m_board.draw();
    ILevelManager& manager = m_board.levelManager();

    const Vec3 seenAt = draw.getScreenPosition(piece.m_sprite);
    const int fill = getChibiFillByType(piece.m_type);
    draw.StartPowerupEffect(piece, trigger, fill, m_board.IsGameFinished());
    const float shownAfter = m_board.RemovePieceWithEffect(piece, trigger, true);
    if (const int points = manager.onPowerUpExplode(piece.m_type); points > 0)
        m_board.later(shownAfter, [&draw, seenAt, points] { draw.flyingBoosterScoreAnim(seenAt, points); });
    if (!m_board.IsGameFinished()) manager.ReportBoosterExploded(piece.m_type);
    m_board.chibis().addChibyFill(fill);

    center.removeLayersIf([](Piece& layer) { return layer.aboveQuorb(nullptr); });
    center.removeFilled();

    std::vector<Slot*> collected;
    const auto reach = [&](Point distance) {
        Slot* const slot = m_board.grid().at(center.x() + distance.x, center.y() + distance.y);
        if (!slot || slot->IsUnderBlanket()) return;
        Piece* const found = slot->m_filledWith;
        if (!found || !isPowerUp(found->m_type) || slot->isBlockingQuorb())
            hitCell(*slot, piece, getTriggerDirection(center.m_coord, slot->m_coord, piece.m_type));
        else if (!found->m_active) {
            found->m_active = true;
            collected.push_back(slot);
        }
    };
    if (isSuperColorRocket(piece.m_type))
        std::ranges::for_each(SuperColorRocket::GetPowerUpPatterns(piece.m_type, center), reach);
    else
        std::ranges::for_each(patternOf(piece.m_type), reach);
    setOffCollected(collected, piece, trigger);

    m_board.clearNearQuorb(UNKNOWN);
    draw.EndPowerupEffect(piece);
}

void PowerUps::hitCell(Slot& slot, Piece& powerUp, EDirection side) {
    const bool passesCovers = isSuperColorRocket(powerUp.m_type);
    if (slot.m_filledWith && (passesCovers || !slot.isBlockingQuorb()) &&
        slot.m_filledWith->powupActivate(&powerUp, side))
        slot.removeFilled();
    bool stopped = false;
    const bool underPinmap = slot.IsUnderPinmap();  // the map hides the other layers
    slot.removeLayersIf([&](Piece& layer) {
        if (stopped || (underPinmap && !isPinmap(layer.m_type)) || !layer.powupActivate(&powerUp, side))
            return false;
        stopped = !passesCovers;
        return true;
    });
}

void PowerUps::setOffCollected(Slots collected, Piece& powerUp, Piece* trigger) {
    for (Slot* slot : collected) {
        // A collected power-up goes off when the effect of the piece `trigger` reaches it. At the beginning
        // of the list, with its bombs and barrels, `trigger` is the piece that has set off `powerUp`. From
        // the first rocket or chibi on, it is `powerUp` itself.
        if (const Piece* found = slot->m_filledWith;
            found && found->m_type != DIAMOND_5 && found->m_type != DIAMOND_9)
            trigger = &powerUp;
        if (slot->m_filledWith && !slot->isBlockingQuorb() &&
            slot->m_filledWith->powupActivate(trigger, EDirection::UNDEFINED))
            slot->removeFilled();
        bool removed = false;
        slot->removeLayersIf([&](Piece& layer) {
            return !removed && (removed = layer.powupActivate(trigger, EDirection::UNDEFINED));
        });
    }
    for (Slot* slot : collected)
        if (slot->m_filledWith) slot->m_filledWith->m_active = false;
}

EDirection PowerUps::getTriggerDirection(Vec2 trigger, Vec2 cell, EPieceType type) {
    if (type == LINE_1_ROCKET_HORZ || type == LINE_3_ROCKET_HORZ)
        return cell.x < trigger.x ? EDirection::RIGHT : EDirection::LEFT;
    if (type == LINE_1_ROCKET_VERT || type == LINE_3_ROCKET_VERT)
        return cell.y < trigger.y ? EDirection::DOWN : EDirection::UP;
    return EDirection::UNDEFINED;
}

// ---- Points -------------------------------------------------------------------------------------

void PowerUps::ExplodeByRainbow(Vec3 screenPosition) {
    if (const int points = m_board.levelManager().OnRainbowExplode(); points > 0)
        m_board.draw().flyingBoosterScoreAnim(screenPosition, points);
}

void PowerUps::AddPowerUpPoints(const Piece& powerUp) {
    if (const int points = m_board.levelManager().onPowerUpExplode(powerUp.m_type); points > 0)
        m_board.draw().flyingBoosterScoreAnim(m_board.draw().getScreenPosition(powerUp.m_sprite), points);
}

int PowerUps::getSimulatedRainbowQuorbs() {
    std::vector<std::pair<EPieceType, int>> tiles;  // in the order in which the types are found
    int chibis = 0;
    for (const Slot* slot : m_board.grid().slots()) {
        if (!slot->m_filledWith) continue;
        const EPieceType type = slot->m_filledWith->m_type;
        if (type == RECHARGEABLE) ++chibis;
        if (!slot->m_filledWith->isBall()) continue;
        const auto known = std::ranges::find(tiles, type, &std::pair<EPieceType, int>::first);
        if (known == tiles.end())
            tiles.emplace_back(type, 1);
        else
            ++known->second;
    }
    if (tiles.empty()) return 0;
    int sum = 0;
    for (; chibis > 0; --chibis)
        sum += tiles[static_cast<std::size_t>(m_board.random().next(static_cast<int>(tiles.size())))].second;
    return sum;
}

IconType GetPowerUpIcon(EPieceType powerUp, EPieceType tile) {
    struct Row {
        EPieceType powerUp;
        IconType icon;
        IconType ofChangeableRed;
    };
    static constexpr Row rows[] = {
        {DIAMOND_5, IconType::DIAMOND_5, IconType::BALL_CHANGEABLE_RED_DIAMOND_5},
        {DIAMOND_9, IconType::DIAMOND_9, IconType::BALL_CHANGEABLE_RED_DIAMOND_9},
        {LINE_1_ROCKET_EITHER, IconType::LINE_1_ROCKET_EITHER, IconType::BALL_CHANGEABLE_RED_LINE_1_ROCKET},
        {LINE_3_ROCKET_EITHER, IconType::LINE_3_ROCKET_EITHER, IconType::BALL_CHANGEABLE_RED_LINE_3_ROCKET},
    };
    for (const Row& row : rows)
        if (row.powerUp == powerUp)
            return isWithin(tile, BALL_CHANGEABLE_RED, BALL_CHANGEABLE_ORANGE)
                       ? static_cast<IconType>(
                             static_cast<int>(row.ofChangeableRed) + (tile - BALL_CHANGEABLE_RED))
                       : row.icon;
    return IconType::UNDEFINED;
}
