#include "level/LevelManager.h"

void LevelManager::StartLevel(
    const Level&, const BoosterMap&, const BoosterMap&, CoreGameType gameType, SceneObject*, SceneObject*) {
    m_gameType = gameType;
}
void LevelManager::DestroyCurrentLevel() {}
