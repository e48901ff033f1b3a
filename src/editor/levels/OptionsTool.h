#pragma once

#include "database/EditorSettings.h"
#include "levels/EditorUtils.h"
#include "model/LEMain.h"

class VantrelPrefs;

// The options: the database and the folder for the work, codes that give permissions, and publishing.
class OptionsTool : public Tracked {
public:
    struct Program {
        LEMain& main;
        LevelsDb& levels;
        VantrelPrefs& prefs;
        Routines& routines;
        const EditorSettings& settings;
        const Path& writable;
        std::optional<LevelsEmitOrder> emitOrder;  // published together with the levels
        int shippedLevels = -1;                    // number of the pack of levels in the game
    };
    OptionsTool(const Desk& desk, EditorUtils& utils, Program program);

    // Permissions hold until the editor closes.
    bool QAPermission = false, DesPermission = false, ProductionPermission = false;
    Event<> OnPermission;

    // Settings that are kept when the editor closes.
    [[nodiscard]] std::string CurrentDb() const;
    [[nodiscard]] std::string CurrentPath() const;
    [[nodiscard]] bool PublishEnabled() const;

    void OnDataReloaded();  // called when the list of databases may have changed

private:
    void wire();
    void open();
    void OnDatabaseSelectionChanged(int place);
    void UpdateProductionVisuals();
    [[nodiscard]] std::string typedName() const;
    void endWork(std::string_view button, bool worked);  // of a button that makes or deletes a database
    [[nodiscard]] std::string whyNot(std::string_view button) const;  // why pressing this button did nothing
    void OnDbNameInputChanged(const std::string& typed);
    void changeDevPathInput(const std::string& typed);
    void ApplyPathChange();
    void showCode(std::string_view typed);
    void changePasswordInput(const std::string& typed);
    void onPublishedChanged(bool on);
    void onUploadPublishedLevels();
    void publish(std::uint32_t mayReplace);
    void showLastSent();

    const Desk& m_desk;
    EditorUtils& m_utils;
    const Program m_program;
    std::vector<std::string> m_dbs, m_listed;  // all databases, and those that can be chosen
};
