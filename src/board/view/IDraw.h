#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "fwd.h"
#include "view/Flight.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

namespace Quorb {

enum class Colors { ChibiDarkenColor, DarkenColor, DefaultColor, ClearColor };
enum class ObjectState { Vertical, Horizontal };

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

// What a board asks of its view.
//
// Functions with a body here only show something: a view without a screen leaves them out. The
// others answer the board or change it, so every view has them, and they take the same time in
// each: see BoardPacer. Times are in seconds, places in cells.
class IDraw {
public:
    virtual ~IDraw() = default;

    // ---- Objects --------------------------------------------------------------------------------
    // A piece without an object gets no turn end.
    virtual ViewObject objAlloc(EPieceType type, float x, float y) = 0;
    virtual ViewObject objAlloc(ExtraItem item, float x, float y, float z) = 0;
    // Empties `object`, too.
    virtual void objHideAndDealloc(ViewObject& object, bool sound = false) = 0;
    // The leaf is an object of its own from now on.
    virtual ViewObject takeLeaf(ViewObject block, int leaf) = 0;
    virtual ViewObject CreateIconForBallPiece(IconType icon, ViewObject tile) { return {}; }
    virtual void ChangeIcon(ViewObject iconObject, IconType icon) {}
    virtual Vec2 getScale(ViewObject object) { return {1, 1}; }
    virtual void setScaleX(ViewObject object, float scale) {}
    virtual void setScaleY(ViewObject object, float scale) {}
    virtual void setPosition(ViewObject object, float x, float y, float z) {}
    virtual void shiftObject(ViewObject object, Vec3 by) {}
    virtual Vec3 getScreenPosition(ViewObject object) { return {}; }
    virtual Vec3 GetBoardToLocalPosition(float x, float y, float z) { return {x, -y, z}; }
    virtual void Hide(ViewObject object) {}  // its pictures; HideWithMesh: its meshes
    virtual void Show(ViewObject object) {}
    virtual void HideWithMesh(ViewObject object) {}
    virtual void ShowWithMesh(ViewObject object) {}
    virtual void ActivateObj(ViewObject object) {}
    virtual void DecativateObj(ViewObject object) {}
    virtual void rotateObject(ViewObject object, float angle) {}
    virtual void changeObjectState(Piece& piece, ObjectState state, bool useAnimation) {}
    virtual void rotatePiece(Piece& piece, float angle, float duration) {}  // by its direction rotator
    virtual void MoveObject(
        ViewObject object, float x, float y, float z, float delay, float duration, bool above) {}
    virtual void MoveSwipe(Piece& piece, float x, float y, float z, float duration, bool above) {}
    virtual void MoveConveyorBelt(Piece& piece, float x, float y, float z, float duration) {}
    // A new piece comes to the cell that it has already been placed in. `onLanded` may be empty.
    virtual void fly(
        Piece& piece, ViewObject replaced, const Flight& flight, std::function<void()> onLanded) = 0;
    // The piece gets its new slot only when it lands, from `onPieceLanded`.
    virtual void MoveShuffle(
        Piece& piece, float x, float y, float z, float duration, std::function<void()> onPieceLanded) = 0;

    // ---- Removal: the view takes the piece's object and returns when the removal shows ----------
    virtual float RemovePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx) = 0;
    virtual void ReplacePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx, Piece& successor) = 0;
    virtual void RemoveMovesGivingPieceWithEffect(Piece& piece, Piece* trigger) = 0;
    virtual float RemoveBlanketGoalPiece(Piece& piece, Piece* trigger, int blanketIdx) = 0;
    virtual float RemoveSuperColorRocketGoalPiece(Piece& piece, Piece* trigger, int rocketIdx) = 0;
    virtual void RemoveObjectWithEffect(Piece& piece, float delay) {}
    virtual void DestroyAndCollectPieceWithDelay(Piece& piece, float delay, int goalIdx) {}
    virtual void showEffect(ExtraItem effect, Vec2 at, float delay = 0) {}  // the effect ends by itself
    virtual float GeteffectDelay(Piece& piece, Piece* trigger) = 0;  // until the trigger's effect reaches it

    // ---- Power-ups ------------------------------------------------------------------------------
    virtual void StartPowerupEffect(Piece& powerUp, Piece* trigger, int chibiFill, bool gameFinished) = 0;
    virtual void EndPowerupEffect(Piece& powerUp) = 0;
    // Takes the group's tiles over and counts each: see countGathered.
    virtual void AddPlacePowerUpEffect(Slots group, Slot& tapped, EPieceType color) = 0;
    virtual void ShowPlacedPowerUp(Slot& slot) {}
    virtual void AddBoosterEffect(Piece& powerUp, ViewObject oldTile, int number, int turnsLeft) = 0;
    virtual void AddCoinEffect(Piece& coin, Piece& from) {}
    virtual void flyingBoosterScoreAnim(Vec3 screenPosition, int score) {}
    virtual void PlayQuorbSound(int tiles) {}

    // ---- Chibis ---------------------------------------------------------------------------------
    virtual bool RechargingClosed() const { return false; }  // no chibi meter is shown
    virtual void IncrenentChibiProgress(int amount) {}
    virtual void StartChibiPositioningAnimations(Slots targets) = 0;  // calls PositionChibiInSlot for each
    virtual void AddRechargableEffect(Piece& chibi, ViewObject oldTile, int number) {}
    virtual std::vector<ViewObject> showChibiHint(Slots slots) { return {}; }
    virtual void ClearChibiHint() {}
    // The rays of a chibi to its tiles, and the blast of two chibis. They hold the board, then call
    // the activator's end operation, which takes the pieces away.
    virtual void ActivateChibiEffect(
        Slot& chibi, Slots tiles, EPieceType color, std::shared_ptr<BoosterActivator> activator) = 0;
    virtual void ActivateSuperChibiEffect(
        Slot& tapped, Slot& chibi, Slots shaken, std::shared_ptr<BoosterActivator> activator) = 0;
    virtual void holdForSuperHit(float seconds) = 0;
    // A tool comes down on the cell. It holds the board until it hits; returns how many seconds
    // that takes.
    virtual float StrikeWithShovel(Slot& slot, BoosterKind kind) = 0;
    virtual void SetChibiOnBoardHandler(std::function<void(Slot&)> handler) = 0;  // told of the first chibi
    virtual bool IsChibiOnBoardHandler() const = 0;

    // ---- Goals, moves, hints --------------------------------------------------------------------
    virtual void Init(int width, int height) {}
    virtual void shiftBoard(float x, float y) {}
    virtual void setTurnsLeft(int turns) {}
    virtual void updateGoalsGui() {}
    virtual void IncrementGoalCount(int goalIdx) {}
    virtual void AddCollectGoalAnimation(Piece& piece, int goalIdx, EPieceType goal) {}
    virtual void UpdateIcons() = 0;  // runs the board's icon pass in the next frame
    virtual void showHint(Slots slots) {}
    virtual void illegalClick(Piece& piece, std::span<Piece* const> layers) {}
    virtual void win(int turnsLeft) = 0;  // LevelManager.OnWin follows when all flights have ended
    virtual void winCondition() {}
    virtual bool IsClickIntersecWithUIObject(ViewObject button) const { return false; }

    // ---- Super colour rockets -------------------------------------------------------------------
    virtual void launchSuperColorRocket(Piece& rocket) {}  // its object flies away

    // ---- Blankets, recolouring, darkness --------------------------------------------------------
    virtual void AllocateBlanketsContainers(int count) {}
    virtual void DrawBlanket(
        int blanketIdx, int x, int y, int width, int height, EPieceType goal, int count) {}
    virtual void DestroyBlanket(int blanketIdx) {}
    virtual void SetBlocked(bool blocked, Piece& tile) {}
    virtual void addChargedGlow(ViewObject tile) {}
    virtual void showChargedPop(ViewObject tile) {}
    virtual void AddInOutFadeObjects(ViewObject oldObject, ViewObject newObject, ViewObject icon) {}
    virtual void StartInOutFadeAnimation() = 0;  // holds taps until it is nearly over
    virtual void CompleteInOutFadeAnimation() = 0;
    virtual void ReplaceParentOfMusicalNote(ViewObject oldObject, ViewObject newObject) {}
    virtual void updateDarkFactor(ViewObject object, Colors color) {}
    virtual void SetObjestDarknessFloat(ViewObject object, float darkness) {}
    virtual void SetBlanketDarknessFloat(float darkness) {}
    virtual void ChangeBlanketGoalColor(Colors color) {}
    virtual void SetExpendDarknessFloat(float darkness) {}
    // Water and sand are each drawn as one surface over all their cells.
    virtual void redrawExpendRequired(std::span<const Vec2> water) {}
    virtual void redrawSandRequired(std::span<const Vec2> sand) {}
    virtual void setGlobalShaderFloat(std::string_view name, float value) {}
    virtual void setConveyorSlot(ViewObject beltCell, Slot& slot) {}

    // ---- What a single kind of element shows ----------------------------------------------------
    // No rule reads how long a clip is: where the board waits for a clip, its time lies in
    // pace/Timings.h and `over` fits the clip to it. With 0 the clip takes its own time.
    virtual void PlayAnimationByName(ViewObject object, float delay, std::string_view clip, float over = 0) {}
    virtual void playAnimationByIndex(ViewObject object, float delay, int clip) {}
    virtual void PlayAnimationsSequence(
        ViewObject object, float delay, std::string_view first, std::string_view then) {}
    // Calls a method of one of the object's components, or of those below it, by name. What only
    // one kind of element shows goes through here, to a component in its template.
    virtual void tell(ViewObject object, std::string_view method, ViewValue value = {}, float delay = 0) {}
    void tell(ViewObject object, std::string_view method, double number, float delay = 0) {
        tell(object, method, ViewValue(number), delay);
    }

    // ---- Sounds ---------------------------------------------------------------------------------
    virtual void RequestPlaySound(SOUND_EVENTS sound) {}
    virtual void PlayDelayedSound(SOUND_EVENTS sound, float delay) {}
    virtual void RequestTileFallingSound(EPieceType type) {}
};

#pragma GCC diagnostic pop

}  // namespace Quorb
