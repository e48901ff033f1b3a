#pragma once

#include "SqlConnection.h"
#include "Uploads.h"

// Codes that the user can type into the options. Each gives a permission, until the editor closes.
struct AccessCodes {
    std::string levels = "Murn";      // allows to add groups of levels, and to publish from the editor
    std::string qa = "TZ#";           // allows to approve levels that have been tried
    std::string designer = "KOV#";    // allows to set the flags of versions
    std::string upload = "Gorvick5";  // publishes once
    std::string production = "WEX";   // opens the database with the levels that players get
    RECORD(AccessCodes, levels, qa, designer, upload, production)
};

// The settings of one computer: `settings.json` in the editor's folder. They are never logged or shown.
struct EditorSettings {
    DatabaseServer database;  // without a host: a server of the editor's own on this computer
    UploadServer upload;
    AccessCodes codes;
    RECORD(EditorSettings, database, upload, codes)
};

// Reads the settings from this file. Returns the defaults if there is no file. Throws DataError if it can't
// be read, or has an unknown member.
EditorSettings readEditorSettings(const Path& file);
