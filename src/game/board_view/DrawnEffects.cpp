#include "board_view/DrawnEffects.h"

#include "Board.h"
#include "board_view/LevelHud.h"
#include "board_view/ProgressRadialBehaviour.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/FallingTypes.h"
#include "collectors/SuperColorRocket.h"
#include "platform/SoundsProvider.h"
#include "render/SpriteRenderer.h"
#include "scene/Motion.h"

#include <glm/trigonometric.hpp>

using enum EPieceType;

namespace {

constexpr glm::vec3 towardsViewer{0, 0, -1};
constexpr float liftOfFlights = 3;  // how far flying objects are in front of the board
constexpr Seconds itemLasts = 2;

glm::vec3 onPlane(const glm::vec3& target, float z) { return {target.x, target.y, z}; }

}  // namespace

// ---- Pieces leave -------------------------------------------------------------------------------

void DrawnEffects::makeItem(ExtraItem item, const glm::vec3& at, Seconds lasts) {
    make(m_around.templates.getExtraObjectByType(item), at, lasts);
}

void DrawnEffects::showEffect(ExtraItem effect, Vec2 at, float delay) {
    later(delay, [this, effect, place = placeOf(at.x, at.y, 0) + towardsViewer * liftOfFlights] {
        makeItem(effect, place, itemLasts);
    });
}

void DrawnEffects::pop(EPieceType type, const glm::vec3& at, std::optional<float> pushed) {
    if (const Template* hit = pushed ? m_around.templates.getHitByPieceType(type) : nullptr) {
        const SceneObject& effect = make(*hit, at, animationTimes.destroyEffectTime);
        if (SceneObject* bits = effect.find("Bits")) bits->setLocalAngles({0, 0, *pushed});
        return;
    }
    if (const Template* effect = m_around.templates.getEffectByPieceType(type))
        make(*effect, at, animationTimes.destroyEffectTime);
}

// The direction in which the wave of a power-up throws a piece; none if no wave hits it.
std::optional<float> DrawnEffects::pushOf(const Piece& piece, const Piece* trigger) {
    if (!pacer().isRunning(trigger)) return {};
    const Vec2 way = piece.m_lastSlotPosition - trigger->m_lastSlotPosition;
    return glm::degrees(std::atan2(-way.y, way.x));
}

float DrawnEffects::RemovePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx) {
    const Leaving leaving{find(piece.m_sprite), piece.m_type, goalIdx, pushOf(piece, trigger)};
    const bool explodes = pacer().isRunning(&piece);  // if so, the explosion destroys the piece's object
    const Seconds stagger = pacer().goalStagger();
    const float shows = DrawnObjects::RemovePieceWithEffect(piece, trigger, goalIdx);
    if (explodes || !leaving.object) {  // no object is left that could fly to its goal
        if (goalIdx != -1) later(shows, [this, goalIdx] { IncrementGoalCount(goalIdx); });
    } else if (shows > 0) {
        later(shows, [this, leaving, stagger] { destroyAndCollectPiece(leaving, stagger); });
    } else {
        destroyAndCollectPiece(leaving, stagger);
    }
    return shows;
}

void DrawnEffects::ReplacePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx, Piece& successor) {
    const float shows = RemovePieceWithEffect(piece, trigger, goalIdx);
    if (shows <= 0) return;
    DecativateObj(successor.m_sprite);
    later(shows, [this, next = successor.m_sprite] { ActivateObj(next); });
}

void DrawnEffects::destroyAndCollectPiece(const Leaving& leaving, Seconds stagger) {
    SceneObject* const object = leaving.object.get();
    if (!object) return;
    playOnDestroySound(*object);
    const bool flies = leaving.goalIdx != -1 && leaving.type != WATER_SPAWNER_HALF;
    if (flies && m_around.hud.goal(leaving.goalIdx)) {
        for (const std::string_view staysBehind : {"BlockingObject", "Ground"})
            if (SceneObject* part = object->find(staysBehind)) part->destroy();
        return flyToGoal(*object, leaving.goalIdx, leaving.type, stagger);
    }
    // The effect appears at the piece's picture, which for large pieces isn't in the middle of their cell.
    const auto* const picture = object->getBelow<SpriteRenderer>();
    pop(leaving.type, (picture ? picture->object() : *object).position(), leaving.pushed);
    object->destroy();
    if (leaving.goalIdx != -1) IncrementGoalCount(leaving.goalIdx);
}

void DrawnEffects::RemoveMovesGivingPieceWithEffect(Piece& piece, Piece* trigger) {
    const Ref<SceneObject> object = find(piece.m_sprite);
    const Seconds shows = pacer().getEffectDelay(piece, trigger);
    const Seconds stagger = pacer().goalStagger();
    DrawnObjects::RemoveMovesGivingPieceWithEffect(piece, trigger);
    later(shows, [this, object, type = piece.m_type, stagger] {
        SceneObject* const counter = m_around.hud.moves();
        const Seconds over = object && counter ? animationTimes.collectGoalMotionTime : 0.0;
        if (object) {
            playOnDestroySound(*object);
            pop(type, object->position());
            if (counter)
                throwTo(*object, counter->position(), 50, over, stagger);
            else
                object->destroy();
        }
        later(over + stagger, [this] { m_board->turns().drawMoveTime(); });
    });
}

void DrawnEffects::RemoveObjectWithEffect(Piece& piece, float delay) {
    later(delay, [this, &piece, object = Ref<SceneObject>(find(piece.m_sprite))] {
        destroyAndCollectPiece({object, piece.m_type, -1}, 0);
    });
}

void DrawnEffects::DestroyAndCollectPieceWithDelay(Piece& piece, float delay, int goalIdx) {
    const Seconds stagger = pacer().goalStagger();
    later(delay, [this, leaving = Leaving{find(piece.m_sprite), piece.m_type, goalIdx}, stagger] {
        destroyAndCollectPiece(leaving, stagger);
    });
    DrawnObjects::DestroyAndCollectPieceWithDelay(piece, delay, goalIdx);
}

// ---- Flights ------------------------------------------------------------------------------------

void DrawnEffects::throwTo(
    SceneObject& object, const glm::vec3& target, float lift, Seconds over, Seconds after) {
    const glm::vec3 from = object.position() + towardsViewer * liftOfFlights;
    const glm::vec3 to = onPlane(target, from.z);
    if (const Camera* camera = m_around.camera.get()) {
        // Limits the height of the arc: from the rows at the rim of the board, a full arc would leave
        // the screen.
        constexpr float swing = 2.f / 27, halfOfIt = 0.5f;
        const float side = std::copysign(1.f, lift);
        const float room =
            camera->orthographicSize() - halfOfIt + side * (from.y - camera->object().position().y);
        lift = side * std::min(std::abs(lift), std::max(room, 0.f) / swing);
    }
    object.setPosition(from);
    moveAlong(object, {from + glm::vec3(0, lift, 0), from, to, to},
        {.over = over, .after = after, .onEnd = [&object] { object.destroy(); }});
}

void DrawnEffects::flyToGoal(SceneObject& object, int goalIdx, EPieceType type, Seconds stagger) {
    const Seconds flight = animationTimes.collectGoalMotionTime;
    const bool fromBelow = type == LOCK_UNLOCK_BLOCK_GOAL || type == MULTI_TANK_STATIC_BLOCK_OBJECTIVE;
    // Objects that start later fly in front.
    object.setPosition(object.position() + towardsViewer * static_cast<float>(stagger));
    throwTo(object, m_around.hud.goal(goalIdx)->position(), fromBelow ? -50.f : 50.f, flight, stagger);
    scaleTo(object, glm::vec3(type == OBJECTIVE ? 1.2f : 0.8f),
        {.over = flight - 0.08, .after = stagger, .ease = Ease::outCubic});
    later(flight + stagger, [this, goalIdx] { IncrementGoalCount(goalIdx); });

    struct FlightSound {
        EPieceType type;
        SOUND_EVENTS leaves, arrives;
    };
    static constexpr FlightSound sounds[] = {
        {MUSICAL_NOTE_GOAL, SOUND_EVENTS_DRUM_COLLECT, SOUND_EVENTS_EMPTY},
        {OBJECTIVE, SOUND_EVENTS_PEARL_START_ANIMATION, SOUND_EVENTS_PEARL_END_ANIMATION},
        {TOTEM_LOCK_BLOCKER_UNLOCKED, SOUND_EVENTS_TOTEM_COLLECT, SOUND_EVENTS_EMPTY},
        {WATER_SPAWNER_HALF, SOUND_EVENTS_WATERSPILLER_COLLECT, SOUND_EVENTS_EMPTY},
    };
    for (const FlightSound& row : sounds)
        if (row.type == type) {
            PlayDelayedSound(row.leaves, static_cast<float>(stagger));
            PlayDelayedSound(row.arrives, static_cast<float>(flight + stagger));
        }
    if (isWithin(type, CHANGING_SIDE_HIT_BLOCKER_RED, CHANGING_SIDE_HIT_BLOCKER_ORANGE))
        PlayDelayedSound(SOUND_EVENTS_COLOR_COMPASS_END_ANIMATION, 0);
}

void DrawnEffects::AddCollectGoalAnimation(Piece& piece, int goalIdx, EPieceType goal) {
    const Vec2 cell = piece.m_inSlot ? piece.m_inSlot->m_coord : piece.m_lastSlotPosition;
    SceneObject* const object = find(objAlloc(goal, cell.x, cell.y));
    if (!object) return;
    object->setPosition(placeOf(cell.x, cell.y, piece.getZOrder(cell.y)));
    if (m_around.hud.goal(goalIdx)) return flyToGoal(*object, goalIdx, goal, pacer().goalFlight(0));
    object->destroy();
    IncrementGoalCount(goalIdx);
}

void DrawnEffects::IncrementGoalCount(int goalIdx) {
    m_around.hud.incrementGoalCount(goalIdx);
    if (const SceneObject* goal = m_around.hud.goal(goalIdx); goal && m_around.hud.nextArrivalSparkles())
        makeItem(ExtraItem::COLLECT_GOALS_FX, goal->position(), itemLasts);
}

// Sends an object to a counter that stands on the board itself. Objects that go together leave one
// after another.
void DrawnEffects::flyToCounter(
    SceneObject* object, const SceneObject* counter, Seconds over, std::function<void()> arrives) {
    constexpr Seconds nextOne = 0.02;
    const Seconds stagger = nextOne * m_counterFlights;
    later(over + stagger, std::move(arrives));
    if (!object) return;
    if (!counter) return object->destroy();
    object->setPosition(object->position() + towardsViewer);  // in front of blankets and rockets
    moveTo(*object, onPlane(counter->position(), object->position().z),
        {.over = over,
            .after = stagger,
            .onStart = [this] { --m_counterFlights; },
            .onEnd = [object] { object->destroy(); }});
    if (m_counterFlights++ > 0) return;
    RequestPlaySound(SOUND_EVENTS_BLANKET_COLLECT);
    PlayDelayedSound(SOUND_EVENTS_BLANKET_COUNT, static_cast<float>(over + stagger));
}

float DrawnEffects::RemoveBlanketGoalPiece(Piece& piece, Piece* trigger, int blanketIdx) {
    const Ref<SceneObject> object = find(piece.m_sprite);
    const float starts = DrawnObjects::RemoveBlanketGoalPiece(piece, trigger, blanketIdx);
    later(starts, [this, object, blanketIdx] {
        flyToCounter(object.get(), blanketCounter(blanketIdx), animationTimes.blanketCollectGoalMotionTime,
            [this, blanketIdx] { arriveAtBlanket(blanketIdx); });
    });
    return starts;
}

float DrawnEffects::RemoveSuperColorRocketGoalPiece(Piece& piece, Piece* trigger, int rocketIdx) {
    const Ref<SceneObject> object = find(piece.m_sprite);
    const float starts = DrawnObjects::RemoveSuperColorRocketGoalPiece(piece, trigger, rocketIdx);
    later(starts, [this, object, rocketIdx] {
        const SuperColorRocket* const rocket = m_board->rockets().at(rocketIdx);
        flyToCounter(object.get(), rocket ? find(rocket->m_sprite) : nullptr,
            animationTimes.superColorRocketCollectGoalMotionTime, [this, rocketIdx] {
                if (SuperColorRocket* fed = m_board->rockets().at(rocketIdx)) fed->DecrementGoalVisuals();
            });
    });
    return starts;
}

// ---- New pieces come ----------------------------------------------------------------------------

// Lets a picture fly to the piece's place, where the piece appears when the picture has landed. The piece may
// fall on meanwhile, and the picture follows it.
void DrawnEffects::fly(
    Piece& piece, ViewObject replaced, const Flight& flight, std::function<void()> onLanded) {
    SceneObject* const target = find(piece.m_sprite);
    const Template& look = flight.look == ExtraItem::NONE
                               ? m_around.templates.getObjectByPieceType(piece.m_type)
                               : m_around.templates.getExtraObjectByType(flight.look);
    const Ref<SceneObject> arriving = target, old = find(replaced);
    if (target) target->setActive(false);
    later(flight.after, [this, arriving, &look, flight] {
        if (!arriving) return;
        const glm::vec3 from = placeOf(flight.from.x, flight.from.y, 0) + towardsViewer * liftOfFlights;
        SceneObject& flying = make(look, from, flight.over);
        const Seconds inTheAir = flight.over - flight.bounces;
        animate<float>(
            flying, {.over = inTheAir, .ease = Ease::inCubic}, 1.f, [] { return 0.f; },
            [&flying, arriving, from](float part) {
                if (arriving) flying.setPosition(glm::mix(from, onPlane(arriving->position(), from.z), part));
            });
        RequestPlaySound(flight.sound);
        if (flight.bounces <= 0) return;
        const glm::vec3 size = flying.localScale();
        const Seconds half = inTheAir / 2;
        scaleTo(flying, size * 1.4f, {.over = half, .ease = Ease::outCubic});
        scaleTo(flying, size, {.over = half, .after = half, .ease = Ease::inCubic});
        scaleTo(
            flying, size * 1.15f, {.over = flight.bounces * 0.2, .after = inTheAir, .ease = Ease::outCubic});
        scaleTo(flying, size,
            {.over = flight.bounces * 0.8,
                .after = inTheAir + flight.bounces * 0.2,
                .ease = Ease::outBounce});
    });
    later(flight.after + flight.over - flight.bounces, [this, arriving, old, landing = flight.landing] {
        if (old) old->destroy();
        if (arriving && landing != ExtraItem::NONE)
            makeItem(landing, arriving->position() + towardsViewer, itemLasts);
    });
    later(flight.after + flight.over,
        [this, arriving, handle = piece.m_sprite, clip = flight.clip, wears = flight.wears] {
            if (!arriving) return;
            arriving->setActive(true);
            if (wears != ExtraItem::NONE) {
                const Template& worn = m_around.templates.getExtraObjectByType(wears);
                makeBelow(*arriving, worn, worn.root().localPosition());
            }
            if (!clip.empty()) PlayAnimationByName(handle, 0, clip);
        });
    DrawnObjects::fly(piece, replaced, flight, std::move(onLanded));
}

// ---- Power-ups go off ---------------------------------------------------------------------------

void DrawnEffects::StartPowerupEffect(Piece& powerUp, Piece* trigger, int chibiFill, bool gameFinished) {
    const Seconds starts = pacer().getEffectDelay(powerUp, trigger);
    const Leaving leaving{find(powerUp.m_sprite), powerUp.m_type, -1, pushOf(powerUp, trigger)};
    DrawnObjects::StartPowerupEffect(powerUp, trigger, chibiFill, gameFinished);
    const Vec2 cell = powerUp.m_lastSlotPosition;
    const glm::vec3 at = placeOf(cell.x, cell.y, powerUp.getZOrder(cell.y));
    later(starts, [this, leaving, at, chibiFill] { explode(leaving, at, chibiFill); });
    if (gameFinished)
        later(starts, [this, &powerUp] {
            if (Piece* coin = Piece::createInstance(*m_board, COIN)) AddCoinEffect(*coin, powerUp);
        });
}

void DrawnEffects::explode(const Leaving& powerUp, const glm::vec3& at, int chibiFill) {
    if (!powerUp.object) return;
    playOnDestroySound(*powerUp.object);
    pop(powerUp.type, at, powerUp.pushed);
    powerUp.object->destroy();
    if (chibiFill > 0 && m_around.hud.meter()) sendTrails(at, chibiFill);
}

void DrawnEffects::sendTrails(const glm::vec3& from, int chibiFill) {
    constexpr float spread = 50;
    const Seconds over = animationTimes.chibiTrailTime;
    const glm::vec3 start = from + towardsViewer * liftOfFlights;
    const glm::vec3 meter = m_around.hud.meter()->object().position();
    const glm::vec3 end = onPlane(meter, start.z);
    const int trails = chibiFill / 10 + 1;
    const float first = scene().shared<LooseRandom>().range(0.f, glm::radians(180.f));
    for (int i = 0; i < trails; ++i) {
        const float angle = first + glm::radians(360.f) * static_cast<float>(i) / static_cast<float>(trails);
        SceneObject& trail =
            make(m_around.templates.getExtraObjectByType(ExtraItem::RECHARGE_TRAIL_FX), start, over + 1);
        moveAlong(trail, {start + glm::vec3(std::cos(angle), std::sin(angle), 0) * spread, start, end, end},
            {.over = over, .onEnd = [&trail] {
                 // The light at the trail's head goes out at once. Its tail remains and fades.
                 if (auto* light = trail.get<SpriteRenderer>()) light->setEnabled(false);
             }});
    }
    later(over, [this, meter] { makeItem(ExtraItem::RECHARGE_FILL_FX, meter, itemLasts); });
}

// ---- Power-ups arrive ---------------------------------------------------------------------------

// The group's tiles spread a little, then gather where the power-up will be.
void DrawnEffects::showGathering(ViewObject handle, Slot& tapped, int number, Gathered counted) {
    constexpr float glowBehind = 0.1f, nextOneNearer = 0.02f;
    const float meet = animationTimes.goOutTime + animationTimes.gatherToCenterTime;
    later(meet, [this, counted] {
        if (counted.blanket != -1) arriveAtBlanket(counted.blanket);
        if (counted.goal != -1) IncrementGoalCount(counted.goal);
        if (counted.rocket == -1) return;
        if (SuperColorRocket* fed = m_board->rockets().at(counted.rocket)) fed->DecrementGoalVisuals();
    });
    SceneObject* const tile = find(handle);
    if (!tile) return;
    makeBelow(*tile, m_around.templates.getExtraObjectByType(ExtraItem::TILES_BG_GLOW), {0, 0, glowBehind});
    const glm::vec3 centre = placeOf(tapped, -1 - nextOneNearer * static_cast<float>(number));
    const glm::vec3 place = onPlane(tile->position(), centre.z);
    tile->setPosition(place);
    moveTo(*tile, centre + (place - centre) * animationTimes.goOutEffect,
        {.over = animationTimes.goOutTime, .ease = Ease::outCubic});
    moveTo(*tile, centre,
        {.over = animationTimes.gatherToCenterTime,
            .after = animationTimes.goOutTime,
            .ease = Ease::inCubic,
            .onEnd = [this, tile] {
                tile->destroy();
                UpdateIcons();
            }});
}

void DrawnEffects::ShowPlacedPowerUp(Slot& slot) {
    later(animationTimes.quorbFxPauseTime, [this, powerUp = slot.m_filledWith] {
        SceneObject* const object = find(powerUp->m_sprite);
        if (!object) return;
        object->setActive(true);
        makeBelow(
            *object, m_around.templates.getExtraObjectByType(ExtraItem::COLLECT_POWERUP_FX), {0, 0, -0.01f})
            .destroyAfter(itemLasts);
    });
}

// At the win a move becomes a power-up: a ball of fire flies from the moves counter to the tile.
void DrawnEffects::AddBoosterEffect(Piece& powerUp, ViewObject oldTile, int number, int turnsLeft) {
    const Seconds lands = pacer().boosterFlight(number);
    SceneObject* const object = find(powerUp.m_sprite);
    const Ref<SceneObject> tile = find(oldTile);
    if (!object) return;
    object->setActive(false);
    const glm::vec3 target = object->position();
    const SceneObject* const counter = m_around.hud.moves();
    const glm::vec3 from = onPlane(counter ? counter->position() : target, target.z) + 3.f * towardsViewer;
    const Seconds flight = animationTimes.moveTimeAddBoosterEffect;
    SceneObject& ball = make(*m_around.own.FireBallObj, from, lands + flight);
    moveTo(ball, target + towardsViewer, {.over = flight, .after = lands - flight, .ease = Ease::outCubic});
    later(lands, [this, turnsLeft, tile, next = Ref<SceneObject>(object)] {
        setTurnsLeft(turnsLeft);
        animateSpriteReplace(tile, next);
    });
}

void DrawnEffects::animateSpriteReplace(Ref<SceneObject> oldObject, Ref<SceneObject> newObject) {
    const FallingSettings& settings = m_board->settings();
    const Seconds shrinks = settings.ReplaceFadeInTime;
    if (oldObject) {
        scaleTo(*oldObject, oldObject->localScale() * 0.5f,
            {.over = shrinks, .ease = settings.ReplaceFadeInEasing});
        oldObject->destroyAfter(shrinks);
    }
    if (!newObject) return;
    const glm::vec3 full = newObject->localScale();
    newObject->setLocalScale(full * 0.5f);
    later(shrinks, [this, newObject] {
        if (!newObject) return;
        newObject->setActive(true);
        make(*m_around.own.ReplaceEffect, newObject->position() + towardsViewer,
            animationTimes.destroyEffectTime);
    });
    scaleTo(*newObject, full,
        {.over = settings.ReplaceFadeOutTime, .after = shrinks, .ease = settings.ReplaceFadeOutEasing});
}

void DrawnEffects::AddCoinEffect(Piece& coin, Piece& from) {
    const int coins = m_manager.getRewardData(from.m_type);
    const Ref<SceneObject> object = take(coin.m_sprite);
    const Vec2 cell = from.m_lastSlotPosition;
    if (!object || !m_around.hud.coins()) {
        if (object) object->destroy();
        return coinArrives(coins);
    }
    const glm::vec3 start =
        placeOf(cell.x, cell.y, from.getZOrder(cell.y)) + towardsViewer * (1 + liftOfFlights);
    const glm::vec3 end = onPlane(m_around.hud.coins()->position(), start.z);
    object->setPosition(start);
    object->setLocalScale({0.8f, 0.8f, 1});
    moveTo(*object, end,
        {.over = glm::distance(start, end) / animationTimes.coinEffectAddSpeed,
            .onEnd = [this, coins, object] {
                object->destroy();
                coinArrives(coins);
            }});
}

void DrawnEffects::coinArrives(int coins) {
    if (SceneObject* counter = m_around.hud.coins()) {
        const Seconds grows = animationTimes.coinEffectAddTime;
        scaleTo(*counter, glm::vec3(animationTimes.coinEffectAddScale, animationTimes.coinEffectAddScale, 1),
            {.over = grows, .ease = Ease::outCubic});
        scaleTo(*counter, glm::vec3(1), {.over = 0.05, .after = grows});
    }
    if (m_around.sounds) m_around.sounds->playRising("sounds/coin");
    m_manager.addCoinsToReward(coins);
    m_around.hud.showCoins(m_manager.getCurrentCoinsReward());
}

// ---- Chibis -------------------------------------------------------------------------------------

void DrawnEffects::IncrenentChibiProgress(int amount) {
    DrawnObjects::IncrenentChibiProgress(amount);
    later(pacer().takeChibiMeterDelay(), [this, amount] {
        if (ProgressRadialBehaviour* meter = m_around.hud.meter()) meter->IncrementValue(amount);
    });
}

void DrawnEffects::meterFills(Seconds over) {
    if (ProgressRadialBehaviour* meter = m_around.hud.meter()) meter->fillUp(over);
}

void DrawnEffects::chibisPlaced() {
    if (ProgressRadialBehaviour* meter = m_around.hud.meter())
        meter->settle(static_cast<int>(m_board->chibis().GetChibiFillValue()));
}

float DrawnEffects::StrikeWithShovel(Slot& slot, BoosterKind kind) {
    const float hitsAfter = DrawnObjects::StrikeWithShovel(slot, kind);
    const BoardTemplates& own = m_around.own;
    if (const auto& tool = kind == BoosterKind::shovel ? own.PickAxeTap : own.LegendaryShovelTap)
        make(*tool, placeOf(slot, 0) + towardsViewer * liftOfFlights, hitsAfter);
    return hitsAfter;
}

// The charge flies from the meter to the cell; there it becomes the chibi.
void DrawnEffects::AddRechargableEffect(Piece& chibi, ViewObject oldTile, int number) {
    DrawnObjects::AddRechargableEffect(chibi, oldTile, number);
    const Seconds over = animationTimes.rechargableMoveTime;
    const Ref<SceneObject> tile = find(oldTile), object = find(chibi.m_sprite);
    const ProgressRadialBehaviour* const meter = m_around.hud.meter();
    if (!object || !meter) {
        if (tile) tile->destroy();
        return;
    }
    makeItem(ExtraItem::RECHARGE_FILL_FX, meter->object().position(), itemLasts);
    const glm::vec3 end = object->position();
    const glm::vec3 flown = end + towardsViewer * liftOfFlights;
    object->setActive(false);
    SceneObject& charge = make(m_around.templates.getExtraObjectByType(ExtraItem::RECHARGABLE_FILLPOWER_UP),
        onPlane(meter->object().position(), flown.z), over + 0.1);
    moveTo(charge, flown, {.over = over, .ease = Ease::outCubic});
    later(over, [this, tile, object] {
        if (tile) tile->destroy();
        if (!object) return;
        object->setActive(true);
        makeBelow(*object, m_around.templates.getExtraObjectByType(ExtraItem::RECHARGABLE_SHOCKWAVE),
            {0, 0, -0.01f})
            .destroyAfter(1.5);
    });
}
