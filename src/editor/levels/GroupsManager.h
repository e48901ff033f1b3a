#pragma once

#include "levels/LevelConfiguration.h"

class VantrelPrefs;

// The left side of the screen, where levels are chosen: first their kind, then a block of ten groups, then
// a group.
class GroupsManager : public Tracked {
public:
    GroupsManager(
        const Desk& desk, LevelsDb& levels, LEMain& main, LevelConfiguration& versions, EditorUtils& utils);

    void UpdateGui();     // called after a change in the database
    void followLevel();   // called after another level was opened, in any way
    void goOn(int step);  // opens the next level, or the one before
    [[nodiscard]] int getActiveGroupType() const { return m_activeGroupType; }
    void OpenLevel(int level);  // opens a level of the active type; if there is no such level, the first one

private:
    void OnGroupTypeDropboxValueChanged(int type);
    void SetGlobalGroup(int firstGroup);
    void SetGroupId(int group);
    void showBlocks();
    void showGroups();
    void showLevels();
    SceneObject& addButton(SceneObject& holder, std::size_t place, const std::string& text, bool chosen,
        bool unpublished, std::function<void()> press);
    void endInputSearch(const std::string& text);
    void addGroupClick();

    void rename(
        const std::string& title, const std::string& name, std::function<bool(const std::string&)> store);
    void onNameChangeConfirm();

    const Desk& m_desk;
    LevelsDb& m_levels;
    LEMain& m_main;
    LevelConfiguration& m_versions;
    EditorUtils& m_utils;
    int m_activeGroupType = 0;
    int m_globalGroupId = -1;     // the place of the first group in the list; -1: no groups
    int m_activatedGroupId = -1;  // the group whose levels are listed
    int m_searched = -1;          // the level that was searched by its number
    std::function<bool(const std::string&)> m_rename;
};
