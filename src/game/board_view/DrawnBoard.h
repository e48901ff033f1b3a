#pragma once

#include "board_view/AreaSurface.h"
#include "board_view/DrawnEffects.h"
#include "board_view/InOutFadingTransitionCtrl.h"

class BoardBGBuilder;
class ChibiEffector;

// The last layer of a drawn board: what concerns the board as a whole, its goals, hints, blankets
// and darkness.
class DrawnBoard final : public DrawnEffects {
public:
    DrawnBoard(ILevelManager& manager, const BoardSurroundings& around, BoardBGBuilder* background,
        ChibiEffector* chibis);
    void frame(float deltaTime);

    void setTurnsLeft(int turns) override;
    void updateGoalsGui() override;
    void Init(int width, int height) override;
    void win(int turnsLeft) override;
    void winCondition() override;

    void showHint(Slots slots) override;
    std::vector<ViewObject> showChibiHint(Slots slots) override;
    void ClearChibiHint() override;
    void illegalClick(Piece& piece, std::span<Piece* const> layers) override;
    [[nodiscard]] bool IsClickIntersecWithUIObject(ViewObject button) const override;

    void ActivateChibiEffect(
        Slot& chibi, Slots tiles, EPieceType color, std::shared_ptr<BoosterActivator> activator) override;
    void ActivateSuperChibiEffect(
        Slot& tapped, Slot& chibi, Slots shaken, std::shared_ptr<BoosterActivator> activator) override;

    void AllocateBlanketsContainers(int count) override;
    void DrawBlanket(
        int blanketIdx, int x, int y, int width, int height, EPieceType goal, int count) override;
    void DestroyBlanket(int blanketIdx) override;
    void SetBlanketDarknessFloat(float darkness) override;
    void ChangeBlanketGoalColor(Quorb::Colors color) override;

    void redrawExpendRequired(std::span<const Vec2> water) override;
    void redrawSandRequired(std::span<const Vec2> sand) override;
    void SetExpendDarknessFloat(float darkness) override;

    void SetBlocked(bool blocked, Piece& tile) override;
    void addChargedGlow(ViewObject tile) override;
    void showChargedPop(ViewObject tile) override;
    void AddInOutFadeObjects(ViewObject oldObject, ViewObject newObject, ViewObject icon) override;
    void StartInOutFadeAnimation() override;
    void CompleteInOutFadeAnimation() override;
    void ReplaceParentOfMusicalNote(ViewObject oldObject, ViewObject newObject) override;

    void launchSuperColorRocket(Piece& rocket) override;
    // These two functions let the picture of a reward fly from a popup onto the board: to a cell, or to the
    // moves counter. On the way the picture changes its size to fit the cell or the counter.
    void AnimateTransformToSlot(const Slot& slot, SceneObject& picture, Seconds duration);
    void AnimateMovesReward(SceneObject& picture, Seconds duration);
    void flyingBoosterScoreAnim(Vec3 screenPosition, int score) override;

    void PlayQuorbSound(int tiles) override;
    void RequestPlaySound(SOUND_EVENTS sound) override;
    void PlayDelayedSound(SOUND_EVENTS sound, float delay) override;
    void RequestTileFallingSound(EPieceType type) override;

protected:
    void arriveAtBlanket(int blanketIdx) override;
    [[nodiscard]] SceneObject* blanketCounter(int blanketIdx) const override;
    void chibiEffectEnds(SOUND_EVENTS heard) override;

private:
    struct BlanketView {
        Ref<SceneObject> blanket, counter;
        int left = 0;
    };
    [[nodiscard]] AreaCells areaOf(std::span<const Vec2> cells) const;
    void wobble(Piece& piece);
    [[nodiscard]] std::vector<Ref<SceneObject>> movableIn(const Slot& slot) const;

    Ref<BoardBGBuilder> m_boardBG;
    Ref<ChibiEffector> m_chibis;
    std::vector<BlanketView> m_blankets;
    InOutFadingTransitionCtrl m_inOutFadeTransitionCtrl;
    std::vector<Ref<SceneObject>> m_chibiHints;
    bool m_chibiHintIsActive = false;
};
