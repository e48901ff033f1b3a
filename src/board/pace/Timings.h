#pragma once

#include "catalogue/PieceTypes.h"
#include "time/Ease.h"

// How long the board's motions take, in seconds and cells unless said otherwise. The rules wait for these
// motions, so the times are the same with and without a screen.

struct AnimationTimeProperties {
    float idleBeforeWinPopup = 1.0f;
    float idleCompletedGoals = 0.5f;
    float idleCompletedBoosters = 0.2f;
    float idleCompletedSteps = 0.8f;
    float destroyEffectTime = 3.0f;
    float quorbFxPauseTime = 0.05f;  // the board waits this long after a plain pop
    float collectGoalMotionTime = 0.8f;
    float blanketCollectGoalMotionTime = 0.5f;
    float superColorRocketCollectGoalMotionTime = 0.5f;
    float chibiTrailTime = 1.0f;
    float goOutTime = 0.17f;  // a group that becomes a power-up spreads, then gathers
    float gatherToCenterTime = 0.17f;
    float goOutEffect = 1.2f;
    float rechargableMoveTime = 1.0f;
    float shovelStrikeTime = 0.6f;  // from the tap until the pickaxe hits
    float delayAddGoalTile = 0.1f;
    float maxTimeAddGoalTile = 0.7f;
    float coinEffectAddScale = 1.3f;
    float coinEffectAddTime = 0.08f;
    float coinEffectAddSpeed = 20;
    float delayAddBoosterEffect = 0.1f;
    float moveTimeAddBoosterEffect = 0.3f;
    float bubbleEffectMoveTime = 1.0f;
    float WatermelonMoveTime = 1.6f;
    float WatermelonBounceTime = 0.6f;
    float TreeStumpMoveTime = 1.0f;
    float MimicMoveTime = 1.0f;
    float MimicSpawDelay = 0.2f;
    float SnailSpawDelay = 0.2f;
    float SnailMoveTime = 1.0f;
    float packageMoveTime = 1.6f;
    float packageBounceTime = 0.6f;
};
inline constexpr AnimationTimeProperties animationTimes;

// How long the rules wait while an element shows something. The elements' clips are made to fit.
struct ElementTimes {
    float waterFlows = 0.8f;         // time in which the surface changes after water has spread or shrunk
    float bananaWave = 0.15f;        // time until the wave along the vine gets from one bunch to the next
    float beeMove = 0.2f;            // time in which the bees move on by one cell
    float dollCollect = 0.3f;        // time from the hit until the doll leaves
    float colorChange = 0.5f;        // the change of blockers that get a new colour after a move
    float stateGroupSwitch = 0.3f;   // time until a segment counts as switched on
    float stateGroupRemoval = 0.5f;  // time for a whole row
    float wheelSpin = 0.5f;          // one turn of a jewel wheel, before it shows new jewels
    float wheelReveal = 0.5f;        // time for one jewel
    float wheelBreak = 0.8f;
    float snailStirs = 0.5f;    // a snail's reaction to its first hit
    float snailCurlsUp = 2.5f;  // time until a snail that curls up can be hit again
    float crabOut = 0.3f;       // time to come out from under a shell
    float crabIn = 0.3f;
};
inline constexpr ElementTimes elementTimes;

// Times and distances of motions on the board. A level's scene may replace them.
struct FallingSettings {
    float CrabMoveDuration = 0.2f;
    float swipeDuration = 0.2f;
    float newPieceIndent = 2;  // how many rows above the board a column's first new piece starts
    float newPiecesGap = 0.5f;
    float delayPieceFalling = 0.01f;
    float fallingSpeed = 0.3f;  // seconds for a fall of one cell; n cells take sqrt(n) times as long
    float bounceTime = 0.07f;
    float bounceRebound = 0.1f;
    float InputEnableBeforeAnimationEnd = 0.5f;
    float ChangeIconsBeforAnimationEnd = 0.3f;
    float ReshuffleDelay = 1.5f;
    float ReshuffleDurationSec = 0.5f;
    float NoMovesNoteDuration = 1.2f;
    float ReshuffleNoteDelay = 1.2f;
    float ReshuffleNoteDuration = 0.8f;
    float NoSwitchNotDuration = 1.2f;
    float GroupStaticBlockerAnimationTime = 0.2f;
    float GroupStaticBlockerRemovingDelay = 0.2f;
    float ReplaceFadeInTime = 0.3f;
    float ReplaceFadeOutTime = 0.3f;
    Ease ReplaceFadeInEasing = Ease::linear;
    Ease ReplaceFadeOutEasing = Ease::linear;
    Ease fallingTweenType = Ease::inCubic;
    Ease bounceTweenType = Ease::inCubic;
    float FadeInDurationIcon = 0.5f;
    float FadeInDelayIcon = 0.3f;
    float FadeOutDuration = 1.0f;
    float FadeOutDelay = 0;
    float LegendaryQuorbEffectDelay = 0.3f;
    float SandFallingRedrawAdvance = 0.1f;
    float KeyFlyingSpeed = 10;
    float KeyFlyingDelaytime = 0.5f;
    float ExtraMoveflyingSpeed = 10;
    float ExtraMoveSpwanDelay = 0.1f;
    float PinmapRevalDuration = 1.0f;
    float PinmapActivateBelowDelay = 0.3f;
    float SuperColorRocketFillSpeed = 0.5f;
    float SuperColorRocketQuorbForcedDuration = 0.5f;
};

// How a power-up's effect spreads from its cell.
struct EffectParams {
    float initialDelay = 0;
    float perCellDelay = 0;
};
// Returns how the effect of this type of power-up spreads. Types without such an effect get only zeros.
EffectParams effectParams(EPieceType type);
float getEffectDuration(EPieceType type, float distance);
