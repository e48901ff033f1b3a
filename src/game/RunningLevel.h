#pragma once

#include "Feature.h"

struct Level;

// Names a value of the player: the kind of the level that was begun last, from 1 on; negative until its first move. Until then
// it costs nothing and counts for nothing, however it ends.
inline constexpr const char* levelBegun = "LEVEL_BEGUN";

// A level as the heart of the game knows it.
class RunningLevel : public Tracked {
public:
    static std::unique_ptr<RunningLevel> make(Heart& game);

    // Without a camera it makes one.
    virtual void StartLevel(const Level& level, const BoosterMap& selectedBoosters,
        const BoosterMap& infiniteBoosters, CoreGameType gameType, SceneObject* levelCamera) = 0;
    virtual void DestroyCurrentLevel() = 0;
    [[nodiscard]] virtual CoreGameType GameType() const = 0;
    [[nodiscard]] virtual bool boardRests() const = 0;  // and takes taps, with nothing open over it
};
