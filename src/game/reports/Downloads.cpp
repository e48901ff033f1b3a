#include "reports/Downloads.h"

#include "Engine.h"

bool downloadedAtStart(
    const Engine& engine, const ZipDataManager& content, const ZipDataManager::Settings& settings) {
    const bool replaced = content.PrevVersion() != 0;
    const std::string shipped = readTextFile(engine.shipped / settings.VersionPath).value_or("");
    return replaced && content.ReadVersionInWritableDirectory() > std::atoi(shipped.c_str());
}
