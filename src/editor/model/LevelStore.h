#pragma once

#include "base/Event.h"
#include "files/Files.h"

#include <optional>
#include <string>
#include <vector>

// Where levels are kept: a folder of one's own, or a database that several people share. Names are only names, whatever
// characters they have.
class LevelStore {
public:
    virtual ~LevelStore() = default;

    struct Version {
        std::string file;       // what `open` and `save` want
        std::string title;      // tells it from others of the same level
        bool lookOnly = false;  // published or approved: nobody changes it any more
    };
    struct LevelInfo {
        int number = 0;
        std::string name;
        std::vector<Version> versions;  // the current one first
    };
    struct GroupInfo {
        std::string name;
        std::vector<LevelInfo> levels;
    };
    [[nodiscard]] virtual std::string name() const = 0;
    [[nodiscard]] virtual std::vector<std::string> kinds() const = 0;  // "Normal", "Legendary"
    [[nodiscard]] virtual std::vector<GroupInfo> groups(int kind) const = 0;

    struct Stored {
        bool failed = false;              // it couldn't be read: nobody knows whether there is something
        std::optional<std::string> text;  // none: nothing has been stored yet
    };
    [[nodiscard]] virtual Stored open(const std::string& file, int variation = 0) = 0;
    // Empty when it is done, else what kept it from being done.
    [[nodiscard]] virtual std::string save(
        const std::string& file, int variation, const std::string& text) = 0;
    // A new level behind the last one of its kind; what keeps it, or none.
    virtual std::optional<Version> add(int kind) = 0;

    Event<> OnDataReloaded;  // somebody else has changed what is there
};

// A folder with a file for each level, and lists that say which ones there are: what a game's zip of levels holds. Zipped
// again it can be played as it is.
class FolderStore : public LevelStore {
public:
    explicit FolderStore(Path folder) : m_folder(std::move(folder)) {}

    [[nodiscard]] std::string name() const override { return m_folder.filename().string(); }
    [[nodiscard]] std::vector<std::string> kinds() const override { return {"Normal", "Legendary"}; }
    [[nodiscard]] std::vector<GroupInfo> groups(int kind) const override;
    [[nodiscard]] Stored open(const std::string& file, int variation) override;
    [[nodiscard]] std::string save(const std::string& file, int variation, const std::string& text) override;
    std::optional<Version> add(int kind) override;

private:
    [[nodiscard]] std::vector<std::string> names(int kind) const;
    [[nodiscard]] std::optional<Path> pathOf(
        const std::string& file) const;  // none for a name that leads elsewhere

    Path m_folder;
};
