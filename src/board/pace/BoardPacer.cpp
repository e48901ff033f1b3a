#include "pace/BoardPacer.h"

#include "Board.h"
#include "base/Log.h"
#include "collectors/SuperColorRocket.h"

#include <algorithm>
#include <cmath>

using enum EPieceType;

EffectParams effectParams(EPieceType type) {
    constexpr EffectParams lying = {0.0905f, 0.03f};
    constexpr EffectParams standing = {0.055f, 0.05f};
    constexpr EffectParams bomb = {0.08f, 0.045f};
    constexpr EffectParams threeLines = {0.6f, 0.05f};
    switch (type) {
    case DIAMOND_5:
    case DIAMOND_9: return bomb;
    case LINE_1_ROCKET_HORZ: return lying;
    case LINE_1_ROCKET_VERT: return standing;
    case LINE_3_ROCKET_HORZ:
    case LINE_3_ROCKET_VERT: return threeLines;
    default: break;
    }
    switch (SuperColorRocket::GetDirection(type)) {
    case EDirection::LEFT:
    case EDirection::RIGHT: return lying;
    case EDirection::UP:
    case EDirection::DOWN: return standing;
    case EDirection::UNDEFINED: break;
    }
    return {};
}

float getEffectDuration(EPieceType type, float distance) {
    const EffectParams params = effectParams(type);
    return params.initialDelay + distance * params.perCellDelay;
}

BoardPacer::BoardPacer(Quorb::Board& board, ILevelManager& manager, const Clock& clock)
    : m_board(board), m_manager(manager), m_clock(clock) {}

void BoardPacer::frame(float deltaTime) {
    if (m_iconsNeeded && m_winTurnsLeft == -1) m_board.hints().updateIcons();
    m_iconsNeeded = false;
    if (m_manager.isStarting()) return m_manager.progress(deltaTime);
    if (m_fadeLeft > 0) {
        m_fadeLeft = std::max(m_fadeLeft - deltaTime, 0.0);
        m_board.times().SetTimeToInOutFadeAnimationCompletion(m_fadeLeft);
    }
    if (DrawInProgress()) return;
    // If the meter is shown and full, its chibi still comes onto the board before the win.
    const bool chibiDue = m_board.chibis().GetChibiFillValue() >= 100 && !m_board.draw().RechargingClosed();
    if (m_winTurnsLeft != -1 && m_clock.real() > m_lastGoalCollectedTime && !chibiDue) {
        m_winTurnsLeft = -1;
        m_won = true;
        m_manager.OnWin();
    }
    m_animationEndTime = 0;
    m_goalCollectDelay = 0;
    m_board.progress(deltaTime);
}

void BoardPacer::addAnimationTime(Seconds seconds) {
    m_animationEndTime = std::max(m_animationEndTime, m_clock.real() + seconds);
}

bool BoardPacer::DrawInProgress() const {
    return m_chibiRayActive || m_chibiPositioningAnimationIsActive || m_superHitDelay ||
           m_clock.real() < m_animationEndTime;
}

bool BoardPacer::takesTouches() const {
    return !m_chibiPositioningAnimationIsActive && m_clock.real() >= m_animationEndTime;
}

// ---- Power-ups ----------------------------------------------------------------------------------

const BoardPacer::EffectData* BoardPacer::find(const Piece* trigger) const {
    const auto found = std::ranges::find(m_effects, trigger, &EffectData::powerUp);
    return trigger && found != m_effects.end() ? &*found : nullptr;
}

// Returns the time until the effect of `trigger` reaches the piece. The effect travels outwards from the
// power-up's cell. If power-ups set off each other, their delays add up.
Seconds BoardPacer::getEffectDelay(const Piece& piece, const Piece* trigger) const {
    const EffectData* const effect = find(trigger);
    if (!effect) return 0;
    const Vec2 way = piece.m_lastSlotPosition - effect->center;
    const float distance = std::max(std::abs(way.x), std::abs(way.y));
    return effect->delay + effect->eparams.initialDelay + distance * effect->eparams.perCellDelay;
}

Seconds BoardPacer::StartPowerupEffect(const Piece& powerUp, const Piece* trigger) {
    const Seconds delay = getEffectDelay(powerUp, trigger);
    std::erase_if(m_effects, [&](const EffectData& effect) { return effect.powerUp == &powerUp; });
    m_effects.push_back({&powerUp, powerUp.m_lastSlotPosition, delay, effectParams(powerUp.m_type)});
    m_finalEffectInitiateTime = std::max(m_finalEffectInitiateTime, delay + animationTimes.chibiTrailTime);
    // The wave of a triple rocket begins late. Until then nothing moves.
    if (powerUp.m_type == LINE_3_ROCKET_HORZ || powerUp.m_type == LINE_3_ROCKET_VERT)
        addAnimationTime(delay + effectParams(powerUp.m_type).initialDelay);
    return delay;
}

void BoardPacer::EndPowerupEffect(const Piece& powerUp) {
    if (std::erase_if(m_effects, [&](const EffectData& effect) { return effect.powerUp == &powerUp; }) == 0)
        logError("EndPowerupEffect, effect not found for piece");
}

// ---- Removals -----------------------------------------------------------------------------------

void BoardPacer::holdWin(Seconds after) {
    m_lastGoalCollectedTime = std::max(m_lastGoalCollectedTime,
        m_clock.real() + after + m_goalCollectDelay + animationTimes.collectGoalMotionTime);
}

Seconds BoardPacer::goalFlight(Seconds after) {
    constexpr Seconds nextFlightAfter = 0.02;
    holdWin(after);
    return std::exchange(m_goalCollectDelay, m_goalCollectDelay + nextFlightAfter);
}

Seconds BoardPacer::removal(const Piece& piece, const Piece* trigger, bool collected) {
    const bool timed = isRunning(trigger);
    if (timed && &piece == trigger) return 0;  // the trigger's own pop is timed elsewhere
    if (!timed && !piece.m_sprite) return 0;   // nothing to see
    const Seconds delay = timed ? getEffectDelay(piece, trigger) : 0;
    addAnimationTime(timed ? delay : animationTimes.quorbFxPauseTime);
    holdWin(delay);
    if (collected) goalFlight(delay);
    return delay;
}

Seconds BoardPacer::collection(const Piece& piece, const Piece* trigger) {
    constexpr Seconds atOnce = 0.1;
    const Seconds delay = getEffectDelay(piece, trigger);
    addAnimationTime(delay < atOnce ? animationTimes.quorbFxPauseTime : delay);
    return delay;
}

void BoardPacer::gathering() { addAnimationTime(animationTimes.quorbFxPauseTime); }

Seconds BoardPacer::boosterFlight(int number) {
    const FallingSettings& settings = m_board.settings();
    const Seconds landing = animationTimes.delayAddBoosterEffect * static_cast<float>(number) +
                            animationTimes.moveTimeAddBoosterEffect;
    addAnimationTime(landing + settings.ReplaceFadeInTime + settings.ReplaceFadeOutTime);
    return landing;
}

// ---- States of the whole board ------------------------------------------------------------------

void BoardPacer::startFade() {
    const FallingSettings& settings = m_board.settings();
    m_fadeLeft = std::max(settings.FadeInDelayIcon + settings.FadeInDurationIcon,
        settings.FadeOutDelay + settings.FadeOutDuration);
    m_board.times().SetTimeToInOutFadeAnimationCompletion(m_fadeLeft);
}

void BoardPacer::completeFade() {
    m_fadeLeft = 0;
    m_board.times().SetTimeToInOutFadeAnimationCompletion(0);
}

Seconds BoardPacer::takeChibiMeterDelay() { return std::exchange(m_finalEffectInitiateTime, 0); }
