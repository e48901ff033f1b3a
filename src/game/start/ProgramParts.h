#pragma once

#include "Feature.h"

class DynamicBallanceLoader;
class LocalizationManager;

// The parts that a program has once, however many games come and go: its content, its clock, its language,
// the way to the server. Components that they need are on `object`, which outlives all games too.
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
