#pragma once

#include "Feature.h"

struct Level;

// Name of the player's value that holds the kind of the level that was begun last, counted from 1. It is
// negative until the level's first move: until then the level costs nothing and counts for nothing, however
// it ends.
inline constexpr const char* levelBegun = "LEVEL_BEGUN";

// A level as the heart of the game knows it.
class RunningLevel : public Tracked {
public:
    static std::unique_ptr<RunningLevel> make(Heart& game);

    // Starts a level. If `levelCamera` is null, the level makes a camera of its own.
    virtual void StartLevel(const Level& level, const BoosterMap& selectedBoosters,
        const BoosterMap& infiniteBoosters, CoreGameType gameType, SceneObject* levelCamera) = 0;
    virtual void DestroyCurrentLevel() = 0;
    [[nodiscard]] virtual CoreGameType GameType() const = 0;
    // The board rests and takes taps, and no popup is open over it.
    [[nodiscard]] virtual bool boardRests() const = 0;
};
