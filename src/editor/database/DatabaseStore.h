#pragma once

#include "LevelsDb.h"
#include "model/LevelStore.h"

// Levels that several people share: see what others change, and nobody loses anything.
class DatabaseStore : public LevelStore, public Tracked {
public:
    // It uses the database that is open there, and looks there for changes by others.
    explicit DatabaseStore(LevelsDb& levels);

    [[nodiscard]] std::string name() const override { return m_levels.DbName(); }
    [[nodiscard]] std::vector<std::string> kinds() const override;
    [[nodiscard]] std::vector<GroupInfo> groups(int kind) const override;
    [[nodiscard]] Stored open(const std::string& file, int variation) override;
    [[nodiscard]] std::string save(const std::string& file, int variation, const std::string& text) override;
    std::optional<Version> add(int kind) override;  // in the last group, or in a new one behind ten levels

private:
    LevelsDb& m_levels;
};
