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

// The functions of a view that a board calls.
//
// Functions with a body here only show something, so a view without a screen leaves them out. The others
// answer the board or change it. Every view has them, and they take the same time in each (see BoardPacer).
// Times are in seconds, places in cells.
class IDraw {
public:
    virtual ~IDraw() = default;

    // ---- Objects --------------------------------------------------------------------------------
    // Makes the object that shows a piece or another item. Every view has to return one, since turn ends
    // leave out pieces without an object.
    virtual ViewObject objAlloc(EPieceType type, float x, float y) = 0;
    virtual ViewObject objAlloc(ExtraItem item, float x, float y, float z) = 0;
    // Removes the object, and sets `object` to none.
    virtual void objHideAndDealloc(ViewObject& object, bool sound = false) = 0;
    // Takes a leaf off the block, and returns it as an object of its own.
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
    virtual void Hide(ViewObject object) {}  // hides its pictures; HideWithMesh hides its meshes
    virtual void Show(ViewObject object) {}
    virtual void HideWithMesh(ViewObject object) {}
    virtual void ShowWithMesh(ViewObject object) {}
    virtual void ActivateObj(ViewObject object) {}
    virtual void DecativateObj(ViewObject object) {}
    virtual void rotateObject(ViewObject object, float angle) {}
    virtual void changeObjectState(Piece& piece, ObjectState state, bool useAnimation) {}
    // Turns the part of the piece that shows its direction.
    virtual void rotatePiece(Piece& piece, float angle, float duration) {}
    virtual void MoveObject(
        ViewObject object, float x, float y, float z, float delay, float duration, bool above) {}
    virtual void MoveSwipe(Piece& piece, float x, float y, float z, float duration, bool above) {}
    virtual void MoveConveyorBelt(Piece& piece, float x, float y, float z, float duration) {}
    // Shows how a new piece gets to its cell. In the model it is there already. `onLanded` may be empty.
    virtual void fly(
        Piece& piece, ViewObject replaced, const Flight& flight, std::function<void()> onLanded) = 0;
    // Moves a tile when the tiles are mixed. In the model the tile gets its new slot only when it has landed:
    // `onPieceLanded` does that.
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
    // Time until the trigger's effect reaches the piece.
    virtual float GeteffectDelay(Piece& piece, Piece* trigger) = 0;

    // ---- Power-ups ------------------------------------------------------------------------------
    virtual void StartPowerupEffect(Piece& powerUp, Piece* trigger, int chibiFill, bool gameFinished) = 0;
    virtual void EndPowerupEffect(Piece& powerUp) = 0;
    // Shows how the group's tiles gather, and counts each tile (see countGathered).
    virtual void AddPlacePowerUpEffect(Slots group, Slot& tapped, EPieceType color) = 0;
    virtual void ShowPlacedPowerUp(Slot& slot) {}
    virtual void AddBoosterEffect(Piece& powerUp, ViewObject oldTile, int number, int turnsLeft) = 0;
    virtual void AddCoinEffect(Piece& coin, Piece& from) {}
    virtual void flyingBoosterScoreAnim(Vec3 screenPosition, int score) {}
    virtual void PlayQuorbSound(int tiles) {}

    // ---- Chibis ---------------------------------------------------------------------------------
    virtual bool RechargingClosed() const { return false; }  // no chibi meter is shown
    virtual void IncrenentChibiProgress(int amount) {}
    // Shows the chibis that the full meter gives, and calls PositionChibiInSlot for each target.
    virtual void StartChibiPositioningAnimations(Slots targets) = 0;
    virtual void AddRechargableEffect(Piece& chibi, ViewObject oldTile, int number) {}
    virtual std::vector<ViewObject> showChibiHint(Slots slots) { return {}; }
    virtual void ClearChibiHint() {}
    // These two functions show the rays of a chibi to its tiles, and the blast of two chibis. They hold the
    // board, then call the activator's end operation, which removes the pieces.
    virtual void ActivateChibiEffect(
        Slot& chibi, Slots tiles, EPieceType color, std::shared_ptr<BoosterActivator> activator) = 0;
    virtual void ActivateSuperChibiEffect(
        Slot& tapped, Slot& chibi, Slots shaken, std::shared_ptr<BoosterActivator> activator) = 0;
    virtual void holdForSuperHit(float seconds) = 0;
    // Shows how a tool hits the cell. The board waits until the hit. Returns the seconds until then.
    virtual float StrikeWithShovel(Slot& slot, BoosterKind kind) = 0;
    // The handler is called once, with the slot of the next chibi that comes onto the board.
    virtual void SetChibiOnBoardHandler(std::function<void(Slot&)> handler) = 0;
    virtual bool IsChibiOnBoardHandler() const = 0;

    // ---- Goals, moves, hints --------------------------------------------------------------------
    virtual void Init(int width, int height) {}
    virtual void shiftBoard(float x, float y) {}
    virtual void setTurnsLeft(int turns) {}
    virtual void updateGoalsGui() {}
    virtual void IncrementGoalCount(int goalIdx) {}
    virtual void AddCollectGoalAnimation(Piece& piece, int goalIdx, EPieceType goal) {}
    virtual void UpdateIcons() = 0;  // the board sets its icons again in the next frame
    virtual void showHint(Slots slots) {}
    virtual void illegalClick(Piece& piece, std::span<Piece* const> layers) {}
    virtual void win(int turnsLeft) = 0;  // LevelManager.OnWin is called when all flights have ended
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
    virtual void StartInOutFadeAnimation() = 0;  // taps are refused until the fade is nearly over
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
    // Plays a clip of the object. `over` is the time that the clip takes; with 0 it takes its own time. The
    // rules never read how long a clip is: where the board waits for one, the time is in pace/Timings.h.
    virtual void PlayAnimationByName(ViewObject object, float delay, std::string_view clip, float over = 0) {}
    virtual void playAnimationByIndex(ViewObject object, float delay, int clip) {}
    virtual void PlayAnimationsSequence(
        ViewObject object, float delay, std::string_view first, std::string_view then) {}
    // Calls a method by name, in a component of the object or of an object below it. Things that only one
    // kind of element shows are done in this way, by a component in the element's template.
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
