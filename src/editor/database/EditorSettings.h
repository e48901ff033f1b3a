#pragma once

#include "SqlConnection.h"
#include "Uploads.h"

// Codes for the options. Somebody who types one may do more, until the editor closes.
struct AccessCodes {
    std::string levels = "Murn";      // adds groups of levels, and publishes from here
    std::string qa = "TZ#";           // approves what has been tried
    std::string designer = "KOV#";    // sets the flags of versions
    std::string upload = "Gorvick5";  // publishes once
    std::string production = "WEX";   // opens the levels that players get
    RECORD(AccessCodes, levels, qa, designer, upload, production)
};

// What differs from one desk to another: `settings.json` in the editor's folder. None of it is ever
// logged or shown.
struct EditorSettings {
    DatabaseServer database;  // without a host: one of our own on this machine
    UploadServer upload;
    AccessCodes codes;
    RECORD(EditorSettings, database, upload, codes)
};

// The settings of this file, or the defaults if there is none. Throws DataError for a file that
// can't be read, or that has a member which nobody knows.
EditorSettings readEditorSettings(const Path& file);
