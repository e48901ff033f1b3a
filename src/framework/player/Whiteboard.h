#pragma once

#include "base/Event.h"
#include "base/ProtectedInt.h"
#include "data/Bytes.h"
#include "files/Files.h"
#include "player/WhiteboardPredefinedId.h"

#include <algorithm>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class CrashReports;
class DataError;
class WhiteboardData;

// Limits a number to what a value can hold: numbers from files and servers can be anything.
constexpr int withinValue(std::int64_t number) {
    using Int = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<std::int64_t>(number, Int::min(), Int::max()));
}

struct WhiteBoardEventArgs {
    int newValue;
};

// One value of the player's state. Features fetch it once, keep it, and hear of its changes. It stays valid
// when its entry is removed, and when the whole state is destroyed.
class WhiteboardData : public Tracked {
public:
    [[nodiscard]] int Value() const { return m_value.Value(); }
    void SetValue(int value);                 // raises the event when that is a change
    void SetValueWithForceNotify(int value);  // raises it in any case
    void add(std::int64_t amount) { SetValue(withinValue(Value() + amount)); }

    Event<WhiteboardData&, const WhiteBoardEventArgs&> OnValueChange;

private:
    Quorb::ProtectedInt m_value;
};

using WhiteboardEntry = std::shared_ptr<WhiteboardData>;

// The player's whole state, the saved game: numbers by key, in the order in which they came, and three names
// that the player chose. Nothing is saved by itself.
class Whiteboard : public Tracked {
public:
    enum class LoadResult { Success, CrcFailure, NoFile, Exception };

    Whiteboard(Path folder, CrashReports& crashes) : m_folder(std::move(folder)), m_crashes(crashes) {}

    // A missing entry is made, with 0. So this never fails, and the key exists afterwards.
    WhiteboardEntry GetData(WhiteboardPredefinedId id);
    WhiteboardEntry GetData(const std::string& key);
    [[nodiscard]] bool HaveData(WhiteboardPredefinedId id) const;
    [[nodiscard]] bool HaveData(const std::string& key) const { return m_items.contains(key); }
    void RemoveData(const std::string& key);  // somebody may still hold the entry, but it is no longer saved
    void SetKeyValue(const std::string& key, int value) { GetData(key)->SetValue(value); }
    [[nodiscard]] int valueOf(WhiteboardPredefinedId id) const;  // 0 when missing, and it stays missing
    [[nodiscard]] int valueOf(const std::string& key) const;

    [[nodiscard]] const std::vector<std::pair<std::string, WhiteboardEntry>>& GetItems() const {
        return m_order;
    }
    [[nodiscard]] std::map<std::string, int> ToDictionary() const;

    std::string PlayerName, SealName, FlowerName;

    struct StartValues {
        int stars = 0, lives = 0, gold = 0;
    };
    // Sets the values of a new player.
    void InitializeWithDefaultValues(const StartValues& start, int utcSeconds);
    [[nodiscard]] bool IsInitialized() const { return m_initialized; }

    // Writes the file whole or not at all: a save that is cut off leaves the state before it. Returns false,
    // and reports it, when the file can't be written. A file that couldn't be read is never written over, but
    // set aside.
    bool Save(Flush flush = Flush::bySystem);
    // Reads the state from its file, or from the last good copy if the file is lost, damaged or can't
    // be read.
    LoadResult Load();
    bool LoadCopy();
    bool KeepCopy() const;  // writes the copy for LoadCopy; waits for the disk, so it is called seldom
    void DeleteFile();      // the player begins anew; what was there is set aside
    [[nodiscard]] Bytes Serialize() const;
    // Throws DataError and changes nothing when the payload is broken.
    void Deserialize(std::span<const std::uint8_t> payload);

    static int FloatAsInt(float value);
    static float IntAsFloat(int value);

private:
    LoadResult LoadFile(const Path& file);
    LoadResult LoadOldVersion();
    LoadResult failed(const DataError& error) const;
    [[nodiscard]] Bytes fileContent() const;
    [[nodiscard]] Path currentFile() const { return m_folder / "wb_1.data"; }
    [[nodiscard]] Path oldFile() const { return m_folder / "wb.data"; }
    [[nodiscard]] Path copy() const { return m_folder / "wb_1.data_copy"; }

    Path m_folder;
    CrashReports& m_crashes;
    std::unordered_map<std::string, WhiteboardEntry> m_items;
    std::vector<std::pair<std::string, WhiteboardEntry>> m_order;
    std::vector<Path> m_unread;  // files that couldn't be read
    bool m_initialized = false;
};

const std::string& keyOf(WhiteboardPredefinedId id);
