#pragma once

#include "SqlConnection.h"
#include "Uploads.h"

// Codes that the user can type into the options. Each gives a permission, until the editor closes.
struct AccessCodes {
    std::string levels = "Murn";      // for adding groups of levels, and for publishing from the editor
    std::string qa = "TZ#";           // for approving levels that have been tried
    std::string designer = "KOV#";    // for setting the flags of versions
    std::string upload = "Gorvick5";  // for publishing once
    std::string production = "WEX";   // for the database with the levels that players get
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
