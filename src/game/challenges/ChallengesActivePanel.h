#pragma once

#include "challenges/ChallengesManager.h"
#include "scene/ComponentType.h"

// The daily task's card among the quests. It shows the task's progress and reward, then the button that takes
// the reward, then the time until the next task.
class ChallengesActivePanel : public Component {
protected:
    void start() override;

private:
    void setData();
    void showTask(const ChallengesManager::Challenge& challenge, bool done);
    void claim();
    [[nodiscard]] Seconds flyToCounters(bool points) const;

    Ref<ChallengesManager> m_challengesManager;
    Ref<SceneObject> m_iconObj;
    int m_claimTryNumber = 0;    // presses on the button: with full points, the first one only warns
    bool m_rewardFlies = false;  // the reward is paid, but still flies; the card doesn't change meanwhile
};

// The player's points from daily tasks, and the most that he can have: "45/100", red when full. Counts up to
// a new value.
class ChallengesValue : public Component {
protected:
    void start() override;

private:
    void show(int points);
    int m_shown = 0;
};

// Lets the picture beside the points glint while the points suffice for one of the shop's packs.
class ChallengeAvailable : public Component {
protected:
    void start() override;
};
