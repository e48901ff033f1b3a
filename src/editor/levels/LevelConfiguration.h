#pragma once

#include "LevelsDb.h"
#include "levels/OptionsTool.h"
#include "model/LEMain.h"

// The versions of the open level. Shows and changes which one is used, tried, approved and published, and how
// hard it is. A level may have up to two variations, which a part of the players get. Each press here is
// stored at once.
class LevelConfiguration : public Tracked {
public:
    LevelConfiguration(
        const Desk& desk, LevelsDb& levels, LEMain& main, const OptionsTool& options, EditorUtils& utils);

    void SetLevelConfig(int level, int type);  // opens the version that the level uses now
    void UpdateGui();  // called after a change in the database, or when another level is open
    Event<> OnStored;  // a change made here has been stored
    // The open version; none if no level is open.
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
    void store(bool stored);  // shows the present state, and an error if the change wasn't stored

    const Desk& m_desk;
    LevelsDb& m_levels;
    LEMain& m_main;
    const OptionsTool& m_options;
    EditorUtils& m_utils;
    Seconds m_lastVaried = -100;
};
