#pragma once

#include "level/LevelTypes.h"
#include "view/ILevelManager.h"

#include "base/Ref.h"

class AssetManager;
class Game;
class SceneObject;
struct Level;

// Runs one level from its loading screen to its result.
class LevelManager : public Tracked, public ILevelManager {
public:
    LevelManager(AssetManager& assets, Game& game) : m_assetManager(assets), game_(game) {}

    void StartLevel(const Level& level, const BoosterMap& selectedBoosters,
        const BoosterMap& infiniteBoosters, CoreGameType gameType, SceneObject* parent, SceneObject* camera);
    void DestroyCurrentLevel();
    [[nodiscard]] CoreGameType GameType() const { return m_gameType; }

private:
    AssetManager& m_assetManager;
    Game& game_;
    CoreGameType m_gameType = CoreGameType::Regular;
};
