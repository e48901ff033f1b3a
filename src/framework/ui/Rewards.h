#pragma once

#include "player/Chest.h"
#include "scene/ComponentType.h"

// Shows what a chest holds, each reward in the place that the template has for it. Whoever opens the popup says at once
// which chest that is.
class Rewards : public Component {
public:
    void setChest(Chest chest) { m_chest = std::move(chest); }
    RECORD(Rewards, objects)

protected:
    void start() override;

private:
    std::vector<Ref<SceneObject>> objects;  // in the order of the table of rewards
    std::optional<Chest> m_chest;
};

// On the place of one reward: switches more objects along with it.
class RewardWhitevoardID : public Component {
public:
    WhiteboardPredefinedId rewardWhiteBoardID = WhiteboardPredefinedId::NONE;
    void SetActive(bool active);
    static constexpr auto record() {
        return fields(field(&RewardWhitevoardID::rewardWhiteBoardID, "rewardWhiteBoardID"),
            field(&RewardWhitevoardID::m_objects, "objects"));
    }

private:
    std::vector<Ref<SceneObject>> m_objects;
};
