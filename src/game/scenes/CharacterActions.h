#pragma once

#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"
#include "scenes/SeenWalk.h"

// Somebody walks to a place, or does something where he is. When he gets stuck or takes too long, he is put
// where he is going.
class CharacterAnimationAction final : public IQuestAction {
public:
    CharacterAnimationAction(CinemaPlayer& player, const CharacterAnimationConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override;
    void frame() override;
    void freeResources() override;

private:
    [[nodiscard]] bool walks() const { return Cfg.Active[1]; }
    void begin(MetaCharacterController& character, bool isNew);
    void animCompletedCallback();
    void watchWalk();
    void watchClip();
    void JumpToDest();

    const CharacterAnimationConfig& Cfg;
    Ref<MetaCharacterController> m_charController;
    Seconds m_sinceStarted = 0, m_sincePosSample = 0;
    glm::vec3 m_lastPosition{0, 0, 0};
    struct Turn {
        float to, by;
        Seconds left, time;
    };
    std::optional<Turn> m_turn;  // his turn at the end of a walk
    std::optional<SeenWalk> m_walk;
};

// Removes a character, who stays away from then on.
class CharacterDestroyAction final : public IQuestAction {
public:
    CharacterDestroyAction(CinemaPlayer& player, const std::string& character, int id)
        : IQuestAction(player, id), CharacterToDestroy(character) {}
    void doWork() override;
    void doSkip() override { doWork(); }

private:
    const std::string& CharacterToDestroy;
};
