#include "cavern/CavernLevels.h"

#include "Engine.h"
#include "Feature.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "files/Files.h"
#include "player/MonotonicTimer.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <random>

namespace {

constexpr std::string_view lists[] = {"LevelsEventXStage1Descriptor.txt", "LevelsEventXStage2Descriptor.txt",
    "LevelsEventXStage3Descriptor.txt"};
constexpr std::string_view PLAYED_LEVEL_IDS_FILE_NAME = "vesperCavernPlayedIds";
constexpr std::size_t maxNonRepeatLevelsToStore = 15;

std::vector<int> without(const std::vector<int>& played, int levels) {
    std::vector<int> left;
    for (int id = 0; id < levels; ++id)
        if (std::ranges::find(played, id) == played.end()) left.push_back(id);
    return left;
}

}  // namespace

std::string_view CavernLevels::listOf(int mileStone) {
    const auto stage = static_cast<std::size_t>(mileStone);
    return lists[stage < std::size(lists) ? stage : 0];
}

int CavernLevels::setNexLevelID(int mileStone) {
    if (m_playedLevelIds.size() >= maxNonRepeatLevelsToStore) m_playedLevelIds.clear();
    const std::string_view list = listOf(mileStone);
    const auto levels = static_cast<int>(
        splitLines(m_game.assetManager.levels.TryGetTextAssetFromZip(std::string(list)).value_or("")).size());
    if (levels == 0) {
        logError("{} names no levels", list);
        return 0;
    }
    std::vector<int> left = without(m_playedLevelIds, levels);
    if (left.empty()) {  // all levels of the list were drawn: begin anew
        m_playedLevelIds.clear();
        left = without({}, levels);
    }
    std::mt19937 random(static_cast<std::uint32_t>(m_game.clock.getTotalSecondsNow()));
    const int drawn = left[std::uniform_int_distribution<std::size_t>(0, left.size() - 1)(random)];
    m_playedLevelIds.push_back(drawn);
    saveIdsToFile();
    if (drawn == levels - 1)  // the last level of the list
        m_game.engine.crashes.reportException(
            fmt::format("Player received last Vesper Cavern level {} milestone {}", drawn, mileStone));
    return drawn;
}

void CavernLevels::clearSavedIds() {
    m_playedLevelIds.clear();
    saveIdsToFile();
}

// The file reads like "3,11,7,".
void CavernLevels::saveIdsToFile() const {
    std::string text;
    for (const int id : m_playedLevelIds) text += fmt::format("{},", id);
    replaceFile(m_game.engine.writable / PLAYED_LEVEL_IDS_FILE_NAME, text);
}

void CavernLevels::readPlayedIdsFromfile() {
    m_playedLevelIds.clear();
    const std::string text = readTextFile(m_game.engine.writable / PLAYED_LEVEL_IDS_FILE_NAME).value_or("");
    for (const std::string& each : split(text, ','))
        if (const std::optional<int> id = numberFrom<int>(each)) m_playedLevelIds.push_back(*id);
}
