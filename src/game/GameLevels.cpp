// Which levels there are, and reading them out of their zip.

#include "Engine.h"
#include "Game.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "data/Json.h"
#include "level/Level.h"
#include "level/LevelManager.h"
#include "text/Text.h"

#include <algorithm>

using enum WhiteboardPredefinedId;

// Works in two steps: the descriptor holds a level name on each line, and the chosen name plus
// ".json" is the file to parse. A failed step is logged for crash reports and gives nullopt.
std::optional<Level> Game::GetLevelData(int levelId, std::string& levelName, CoreGameType type) {
    const std::string descriptor =
        type == CoreGameType::Legendary ? "LevelsLegendaryDescriptor.txt" : std::string(LEVEL_DESCRIPTOR);
    const std::optional<std::string> list = assetManager.levels.TryGetTextAssetFromZip(descriptor);
    if (!list) {
        engine.crashes.log("Game GaetLevelData file_buffer is null . FileName : " + descriptor);
        return std::nullopt;
    }
    const std::vector<std::string> names = splitLines(*list);
    const auto line = static_cast<std::size_t>(std::max(levelId - 1, 0));
    const std::optional<std::string> text =
        line < names.size() ? assetManager.levels.TryGetTextAssetFromZip(names[line] + ".json")
                            : std::nullopt;
    if (!text) {
        engine.crashes.log(
            fmt::format("Game GaetLevelData level_file_buffer is null . FileName : {} level ID :{}",
                descriptor, levelId));
        return std::nullopt;
    }
    levelName = names[line];
    // Cleared for each level, or one without variations would keep the group of the level before
    // it.
    m_abcGroup.reset();
    try {
        Level level = Level::FromJson(*text, levelName);
        if (level.levelVariations && !level.levelVariations->empty()) {
            // FromJson has already had the plain name by now; only the caller sees the suffix, as
            // in "x_A" for "x".
            m_abcGroup = "_A";  // until players are divided into groups, all are in the first
            levelName += *m_abcGroup;
        }
        return level;
    } catch (const DataError& error) {
        logError("{}", error.what());
        engine.crashes.reportException(error.what());
        return std::nullopt;
    }
}

int Game::getCurrentLevelID(CoreGameType type) const {
    return whiteboard.valueOf(
        type == CoreGameType::VesperCavern ? VESPER_CAVERN_CURRENT_LEVEL : CURRENT_LEVEL);
}

// Before there is a level manager, the regular counter is used.
int Game::GetCurrentLevelID() const {
    return getCurrentLevelID(levelManager ? levelManager->GameType() : CoreGameType::Regular);
}

int Game::getCurrentLevelDifficulty(int levelId) const {
    // Level 3 reads the third character. Level 0 turns into a huge index and so gets difficulty 0,
    // like a level past the end. Digits above 1 count as 1.
    const auto place = static_cast<std::size_t>(levelId - 1);
    return place < m_difficultyDataPerlevel.size() ? std::clamp(m_difficultyDataPerlevel[place] - '0', 0, 1)
                                                   : 0;
}

void Game::LoadAllLevelDifficulties() {
    m_difficultyDataPerlevel =
        assetManager.levels.TryGetTextAssetFromZip("LevelsDifficulty.txt").value_or("");
}

void Game::adjustMaxLevelID() {
    const std::optional<std::string> list =
        assetManager.levels.TryGetTextAssetFromZip(std::string(LEVEL_DESCRIPTOR));
    // Without a list the maximum is 0, so NoMoreLevels holds from level 1 on.
    m_maxLevelID = list ? static_cast<int>(splitLines(*list).size()) : 0;
}

bool Game::NoMoreLevels() const { return whiteboard.valueOf(CURRENT_LEVEL) > m_maxLevelID; }
