#pragma once

#include "content/ZipDataManager.h"

class Engine;

// Whether newer content was downloaded while the program started. Reports have to ask for that afterwards,
// since they can't listen before there is a game.
bool downloadedAtStart(
    const Engine& engine, const ZipDataManager& content, const ZipDataManager::Settings& settings);
