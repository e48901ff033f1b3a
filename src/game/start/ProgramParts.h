#pragma once

#include "Feature.h"

class DynamicBallanceLoader;
class LocalizationManager;

// What a program with the game in it has once, however many games come and go: its content, its clock, its language, the way to
// the server. Components that it needs are on `object`, which outlives all games too.
class ProgramParts : public Tracked {
public:
    ProgramParts(Engine& engine, SceneObject& object);
    ~ProgramParts() override;

    const std::unique_ptr<AssetManager> assetManager;
    const std::unique_ptr<DynamicBallanceLoader> dynamicBallance;
    const std::unique_ptr<LocalizationManager> localization;
    const Ref<MonotonicTimer> clock;
    const std::unique_ptr<Quorb::ServerConnect> server;
    const std::unique_ptr<VantrelPrefs> prefs;
    Program program;
};
