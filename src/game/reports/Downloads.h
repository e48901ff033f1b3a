#pragma once

#include "content/ZipDataManager.h"

class Engine;

// Whether newer content was downloaded while the program started. Nobody can listen for that: there
// is no game yet.
bool downloadedAtStart(
    const Engine& engine, const ZipDataManager& content, const ZipDataManager::Settings& settings);
