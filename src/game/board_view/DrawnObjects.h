#pragma once

#include "board_view/DrawParams.h"
#include "board_view/ObjectsProvider.h"
#include "render/Camera.h"
#include "scene/Scene.h"
#include "view/HeadlessView.h"

class Animation;
class LevelHud;
class SoundsProvider;

// Templates of effects and other things on the board, but not of pieces. The board's own template names them.
struct BoardTemplates {
    Asset<Template> FireBallObj;    // flies from the moves counter when a move becomes a power-up
    Asset<Template> ReplaceEffect;  // appears where the ball of fire lands
    Asset<Template> Blanket, BlanketGoal;
    Asset<Template> BoosterLeague;                   // points that rise from a power-up
    Asset<Template> PickAxeTap, LegendaryShovelTap;  // come down on a cell
    RECORD(BoardTemplates, FireBallObj, ReplaceEffect, Blanket, BlanketGoal, BoosterLeague, PickAxeTap,
        LegendaryShovelTap)
};

// What all layers of a drawn board use. It exists for longer than the layers do.
struct BoardSurroundings {
    SceneObject& drawer;  // the board's own object
    SceneObject& items;   // a child of `drawer`, and the parent of all that is made for the board
    ObjectsProvider& templates;
    LevelHud& hud;
    SoundsProvider* sounds;  // null: the board is silent
    Ref<Camera> camera;
    const BoardTemplates& own;
    glm::vec2 target{0, 0};  // where the middle of the board is to lie
    glm::vec2 objectScale{1, 1};
    glm::vec2 cellSize{1, 1};
    float effectScale = 1;
};

// The first layer of a drawn board: the scene objects behind the handles that the board holds. Makes them,
// places, moves, tints and destroys them, and plays their clips. A handle whose object is gone is
// harmless everywhere.
class DrawnObjects : public HeadlessView {
public:
    DrawnObjects(ILevelManager& manager, const BoardSurroundings& around);

    [[nodiscard]] const Quorb::DrawParams& drawParams() const { return m_drawParams; }
    [[nodiscard]] SceneObject* find(ViewObject handle) const;  // null when the object is gone
    ViewObject remember(SceneObject& object);                  // gives the object a handle

    void Init(int width, int height) override;
    void shiftBoard(float x, float y) override;

    ViewObject objAlloc(EPieceType type, float x, float y) override;
    ViewObject objAlloc(ExtraItem item, float x, float y, float z) override;
    void objHideAndDealloc(ViewObject& object, bool sound) override;
    ViewObject takeLeaf(ViewObject block, int leaf) override;
    ViewObject CreateIconForBallPiece(IconType icon, ViewObject tile) override;
    void ChangeIcon(ViewObject iconObject, IconType icon) override;

    Vec2 getScale(ViewObject object) override;
    void setScaleX(ViewObject object, float scale) override;
    void setScaleY(ViewObject object, float scale) override;
    void setPosition(ViewObject object, float x, float y, float z) override;
    void shiftObject(ViewObject object, Vec3 by) override;
    Vec3 getScreenPosition(ViewObject object) override;
    Vec3 GetBoardToLocalPosition(float x, float y, float z) override;
    void Hide(ViewObject object) override;
    void Show(ViewObject object) override;
    void HideWithMesh(ViewObject object) override;
    void ShowWithMesh(ViewObject object) override;
    void ActivateObj(ViewObject object) override;
    void DecativateObj(ViewObject object) override;

    void setConveyorSlot(ViewObject beltCell, Slot& slot) override;
    void rotateObject(ViewObject object, float angle) override;
    void rotatePiece(Piece& piece, float angle, float duration) override;
    void changeObjectState(Piece& piece, Quorb::ObjectState state, bool useAnimation) override;
    void MoveObject(
        ViewObject object, float x, float y, float z, float delay, float duration, bool above) override;
    void MoveSwipe(Piece& piece, float x, float y, float z, float duration, bool above) override;
    void MoveConveyorBelt(Piece& piece, float x, float y, float z, float duration) override;
    void MoveShuffle(Piece& piece, float x, float y, float z, float duration,
        std::function<void()> onPieceLanded) override;

    void updateDarkFactor(ViewObject object, Quorb::Colors color) override;
    void SetObjestDarknessFloat(ViewObject object, float darkness) override;
    void setGlobalShaderFloat(std::string_view name, float value) override;

    void PlayAnimationByName(ViewObject object, float delay, std::string_view clip, float over = 0) override;
    void playAnimationByIndex(ViewObject object, float delay, int clip) override;
    void tell(ViewObject object, std::string_view method, ViewValue value, float delay) override;
    void PlayAnimationsSequence(
        ViewObject object, float delay, std::string_view first, std::string_view then) override;

protected:
    [[nodiscard]] Scene& scene() const { return *m_around.drawer.scene(); }
    [[nodiscard]] glm::vec3 placeOf(float x, float y, float z) const {
        return m_drawParams.boardToLocalSpace(x, y, z);
    }
    [[nodiscard]] glm::vec3 placeOf(const Slot& slot, float z) const;
    // Clears the handle and gives the object to the caller, who has to destroy it.
    SceneObject* take(ViewObject& handle);
    SceneObject& make(const Template& original, const glm::vec3& at, Seconds lasts);  // makes an effect
    SceneObject& makeBelow(SceneObject& parent, const Template& original, const glm::vec3& local);
    void playOnDestroySound(const SceneObject& object);
    static void tint(const SceneObject& object, const Colour& colour);
    static Colour tintFor(Quorb::Colors color);

    BoardSurroundings m_around;
    Quorb::DrawParams m_drawParams;

private:
    ViewObject alloc(const Template& original, std::string_view name, const glm::vec3& at);
    void fadeIn(SceneObject& object, float x, float y);

    std::vector<Ref<SceneObject>> m_objects;  // by handle, from 1
    std::vector<Ref<SceneObject>> m_entering;
    std::vector<float> m_tops;  // the row of each column's highest cell
};
