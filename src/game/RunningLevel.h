#pragma once

#include "Feature.h"

struct Level;

// A level as the heart of the game knows it.
class RunningLevel : public Tracked {
public:
    static std::unique_ptr<RunningLevel> make(Heart& game);

    virtual void StartLevel(const Level& level, const BoosterMap& selectedBoosters,
        const BoosterMap& infiniteBoosters, CoreGameType gameType,
        SceneObject* levelCamera) = 0;  // without a camera it makes one
    virtual void DestroyCurrentLevel() = 0;
    [[nodiscard]] virtual CoreGameType GameType() const = 0;
};
