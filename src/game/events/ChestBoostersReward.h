#pragma once

#include "catalogue/PieceTypes.h"
#include "player/WhiteboardPredefinedId.h"
#include "popups/IPopup.h"

#include <vector>

class LevelManager;
class Slot;
struct Chest;

struct ChestBoostersRewardResultEventArg {
    enum class Action { Close } action;
};

// The chest of a win streak, at the start of a level. It opens, its boosters fly onto the board and its moves
// to their counter; then it closes by itself. Prizes without a picture are given at once.
class ChestBoostersReward : public IPopup {
public:
    static bool canHold(WhiteboardPredefinedId reward);

    ChestBoostersReward(LevelManager& level, const Chest& rewardChest);
    // All boosters of the chest. To be called before Show().
    [[nodiscard]] const std::vector<EPieceType>& boosters() const { return m_boosters; }
    void Show();
    Event<const ChestBoostersRewardResultEventArg&> OnResult;

private:
    // How long the prizes are seen in the chest, and how long they fly.
    static constexpr Seconds m_animationTime = 3, m_moveTime = 0.3;

    void open(SceneObject& chest);
    void fly(SceneObject& picture, std::function<void()> start, std::function<void()> land);

    LevelManager& m_level;
    int m_requiredValue;
    std::vector<EPieceType> m_boosters;  // once the chest is open, only boosters without a picture
    std::vector<Slot*> m_cells;          // the cells where boosters with a picture land
    int m_moves = 0;
};

// Says what a picture in a chest stands for.
class ChestRewardObjects : public Component {
public:
    bool movesReward = false;
    EPieceType type = EPieceType::UNKNOWN;
    RECORD(ChestRewardObjects, movesReward, type)
};

// Lights up a prize that has a picture.
class ChestPrizeParticlesActivator : public Component {
public:
    RECORD(ChestPrizeParticlesActivator, Particles)

protected:
    void start() override;

private:
    Ref<SceneObject> Particles;
};
