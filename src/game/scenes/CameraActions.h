#pragma once

#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"

// Moves the camera to a thing on the island. Another part of the island is too far away for that: there it jumps.
class CameraAction final : public IQuestAction {
public:
    CameraAction(CinemaPlayer& player, const CameraActionConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override;

private:
    [[nodiscard]] std::optional<glm::vec3> target() const;
    const CameraActionConfig& Cfg;
};

// To somebody, who comes to be if he isn't there.
class CameraCharacterAction final : public IQuestAction {
public:
    CameraCharacterAction(CinemaPlayer& player, const CameraCharacterActionConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override;

private:
    [[nodiscard]] std::optional<glm::vec3> target() const;
    const CameraCharacterActionConfig& Cfg;
};

class CameraJumpAction final : public IQuestAction {
public:
    CameraJumpAction(CinemaPlayer& player, const glm::vec2& target, int id)
        : IQuestAction(player, id), Cfg(target) {}
    void doWork() override;
    void doSkip() override { doWork(); }

private:
    const glm::vec2& Cfg;
};
