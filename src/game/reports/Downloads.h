#pragma once

#include "content/ZipDataManager.h"

class Engine;

// Newer content comes while the program starts, before there is a game and anybody who listens. Whether it did so in this run.
bool downloadedAtStart(
    const Engine& engine, const ZipDataManager& content, const ZipDataManager::Settings& settings);
