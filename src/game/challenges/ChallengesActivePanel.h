#pragma once

#include "challenges/ChallengesManager.h"
#include "scene/ComponentType.h"

// The daily task's card among the quests: how far it is and what it pays, then the button that takes the reward, then when the
// next one comes.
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
    int m_claimTryNumber = 0;    // with the points' bar full: the first press only warns
    bool m_rewardFlies = false;  // it has been paid; until it arrives the card stays as it is
};

// What the player has of the points of daily tasks, of what he can have: "45/100", red when that is all. It counts up.
class ChallengesValue : public Component {
protected:
    void start() override;

private:
    void show(int points);
    int m_shown = 0;
};

// Lets the picture beside the points glint while they pay one of the packs that the shop offers.
class ChallengeAvailable : public Component {
protected:
    void start() override;
};
