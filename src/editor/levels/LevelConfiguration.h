#pragma once

#include "LevelsDb.h"
#include "levels/OptionsTool.h"
#include "model/LEMain.h"

// The versions of the open level: which one is used, tried, approved and published, how hard it is,
// and up to two variations for a part of the players. What one presses here is stored at once.
class LevelConfiguration : public Tracked {
public:
    LevelConfiguration(
        const Desk& desk, LevelsDb& levels, LEMain& main, const OptionsTool& options, EditorUtils& utils);

    void SetLevelConfig(int level, int type);  // opens the version that the level uses
    void UpdateGui();                          // after any change in the database, or of what is open
    Event<> OnStored;                          // something that was pressed here
    // The version that is open; none when no level is.
    [[nodiscard]] std::optional<ConfigData> selected() const;

private:
    [[nodiscard]] bool isSelected(int id) const;
    [[nodiscard]] std::string titleOf(const ConfigData& config) const;
    void open(const ConfigData& config, int variation);
    void initConfigPanel(const ConfigData& config);
    void addFlags(SceneObject& row, const ConfigData& config);
    void approve(int id);
    void approveSaved(int id);
    void storeApproval(int id, const std::string& savedAt);
    void AddLevelConfigs();
    void addVersionLike(const ConfigData& other);
    void addVariation(const ConfigData& config);
    void handleChangeDifficulty(int difficulty);
    void store(bool stored);  // says so if it wasn't, and shows what holds now

    const Desk& m_desk;
    LevelsDb& m_levels;
    LEMain& m_main;
    const OptionsTool& m_options;
    EditorUtils& m_utils;
    Seconds m_lastVaried = -100;
};
