#pragma once

#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"

// Moves the camera, and is over when it is there.
class CameraMove : public IQuestAction {
protected:
    using IQuestAction::IQuestAction;
    void flyTo(const glm::vec3& target, Seconds time);
};

// Moves the camera to a thing on the island, or jumps there when that lies too far away, in another
// part of the island.
class CameraAction final : public CameraMove {
public:
    CameraAction(CinemaPlayer& player, const CameraActionConfig& config, int id)
        : CameraMove(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override;

private:
    [[nodiscard]] std::optional<glm::vec3> target() const;
    const CameraActionConfig& Cfg;
};

// Moves the camera to a character, who is made if he isn't there.
class CameraCharacterAction final : public CameraMove {
public:
    CameraCharacterAction(CinemaPlayer& player, const CameraCharacterActionConfig& config, int id)
        : CameraMove(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override;

private:
    [[nodiscard]] std::optional<glm::vec3> target() const;
    const CameraCharacterActionConfig& Cfg;
};

class CameraJumpAction final : public CameraMove {
public:
    CameraJumpAction(CinemaPlayer& player, const glm::vec2& target, int id)
        : CameraMove(player, id), Cfg(target) {}
    void doWork() override;
    void doSkip() override { doWork(); }

private:
    const glm::vec2& Cfg;
};
