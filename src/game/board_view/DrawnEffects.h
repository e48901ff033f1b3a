#pragma once

#include "board_view/DrawnObjects.h"

// The second layer of a drawn board: pieces leave it, power-ups go off and arrive, chibis come and act.
//
// The board at once removes all that a power-up hits, but this layer shows the removal as a wave: `pacer()`
// says when each piece is to go. Once an effect has taken the object of a piece, the object belongs to
// the effect.
class DrawnEffects : public DrawnObjects {
public:
    using DrawnObjects::DrawnObjects;

    void fly(
        Piece& piece, ViewObject replaced, const Flight& flight, std::function<void()> onLanded) override;

    float RemovePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx) override;
    void ReplacePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx, Piece& successor) override;
    void RemoveMovesGivingPieceWithEffect(Piece& piece, Piece* trigger) override;
    float RemoveBlanketGoalPiece(Piece& piece, Piece* trigger, int blanketIdx) override;
    float RemoveSuperColorRocketGoalPiece(Piece& piece, Piece* trigger, int rocketIdx) override;
    void showEffect(ExtraItem effect, Vec2 at, float delay) override;
    void RemoveObjectWithEffect(Piece& piece, float delay) override;
    void DestroyAndCollectPieceWithDelay(Piece& piece, float delay, int goalIdx) override;
    void AddCollectGoalAnimation(Piece& piece, int goalIdx, EPieceType goal) override;
    void IncrementGoalCount(int goalIdx) override;

    void StartPowerupEffect(Piece& powerUp, Piece* trigger, int chibiFill, bool gameFinished) override;
    void ShowPlacedPowerUp(Slot& slot) override;
    void AddBoosterEffect(Piece& powerUp, ViewObject oldTile, int number, int turnsLeft) override;
    void AddCoinEffect(Piece& coin, Piece& from) override;

    void IncrenentChibiProgress(int amount) override;
    float StrikeWithShovel(Slot& slot, BoosterKind kind) override;
    void AddRechargableEffect(Piece& chibi, ViewObject oldTile, int number) override;

protected:
    // Counts one arrival at a blanket's counter.
    virtual void arriveAtBlanket(int blanketIdx) = 0;
    [[nodiscard]] virtual SceneObject* blanketCounter(int blanketIdx) const = 0;
    void meterFills(Seconds over) override;
    void chibisPlaced() override;
    void showGathering(ViewObject tile, Slot& tapped, int number, Gathered counted) override;

private:
    struct Leaving {
        Ref<SceneObject> object;
        EPieceType type;
        int goalIdx;
        // The direction in degrees in which the wave of a power-up throws the piece; none if no wave hits it.
        std::optional<float> pushed = {};
    };
    [[nodiscard]] std::optional<float> pushOf(const Piece& piece, const Piece* trigger);
    void pop(EPieceType type, const glm::vec3& at, std::optional<float> pushed = {});
    void destroyAndCollectPiece(const Leaving& leaving, Seconds stagger);
    void flyToGoal(SceneObject& object, int goalIdx, EPieceType type, Seconds stagger);
    // Throws the object to `target` in an arc, and destroys it there. The arc begins downwards if `lift` is
    // above 0, else upwards.
    void throwTo(SceneObject& object, const glm::vec3& target, float lift, Seconds over, Seconds after);
    void flyToCounter(
        SceneObject* object, const SceneObject* counter, Seconds over, std::function<void()> arrives);
    void explode(const Leaving& powerUp, const glm::vec3& at, int chibiFill);
    void sendTrails(const glm::vec3& from, int chibiFill);
    void animateSpriteReplace(Ref<SceneObject> oldObject, Ref<SceneObject> newObject);
    void makeItem(ExtraItem item, const glm::vec3& at, Seconds lasts);
    void coinArrives(int coins);

    int m_counterFlights = 0;  // flights to counters that haven't started yet
};
