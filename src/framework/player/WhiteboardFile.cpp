// How the player's state is kept: an MD5 of the rest, the values, the three names. An older form, with its
// digest in a file of its own, is still read. A copy from the last start that went well lies beside the file.

#include "base/Log.h"
#include "data/Digest.h"
#include "data/Json.h"
#include "device/CrashReports.h"
#include "player/Whiteboard.h"

#include <unordered_set>

using enum WhiteboardPredefinedId;

// Writes the number of entries, then each key with its value, then the names. Deserialize reads in
// just this order, so the two must change together.
Bytes Whiteboard::Serialize() const {
    ByteWriter out;
    out.i32(static_cast<std::int32_t>(m_order.size()));
    for (const auto& [key, entry] : m_order) {
        out.text(key);
        out.i32(entry->Value());
    }
    for (const std::string* name : {&PlayerName, &SealName, &FlowerName}) out.text(*name);
    return out.take();
}

void Whiteboard::Deserialize(std::span<const std::uint8_t> payload) {
    ByteReader in(payload, "whiteboard");
    std::vector<std::pair<std::string, int>> values(in.count(5));
    for (auto& [key, value] : values) {
        key = in.text();
        value = in.i32();
    }
    std::string names[3];
    for (std::string& name : names)
        if (in.left() > 0) name = in.text();  // old files may end before the names

    // All of the payload could be read. Only now does anything change.
    std::unordered_set<std::string> read;
    for (const auto& [key, value] : values) {
        // Goes through the existing entries instead of making new ones, so features that hold an
        // entry stay connected and hear of the change. Listeners run in the middle of loading:
        // later keys and the names may still be the old ones.
        SetKeyValue(key, value);
        read.insert(key);
    }
    // Keys that the payload lacks belong to the state before it. They must leave both containers,
    // or Serialize would write them again.
    std::erase_if(m_items, [&](const auto& item) { return !read.contains(item.first); });
    std::erase_if(m_order, [&](const auto& item) { return !read.contains(item.first); });
    // A name that the payload lacks becomes empty; the earlier one isn't kept.
    PlayerName = names[0];
    SealName = names[1];
    FlowerName = names[2];
}

// The digest covers only the payload behind it. LoadFile cuts the file at the same place.
Bytes Whiteboard::fileContent() const {
    const Bytes payload = Serialize();
    ByteWriter out;
    out.bytes(md5(payload));
    out.bytes(payload);
    return out.take();
}

bool Whiteboard::Save(Flush flush) {
    // Must come before the write, as the current file itself may be one that couldn't be read. The
    // exchange empties the list, so a later save doesn't set aside the good file.
    for (const Path& file : std::exchange(m_unread, {})) setAside(file);
    if (replaceFile(currentFile(), fileContent(), flush)) return true;
    m_crashes.log(fmt::format(
        "SaveWhiteboardContentsToFile Failed: <WB ERROR> save whiteboard failed, User Data  AREA: {} "
        "CHAPTER: {} LEVEL: {} GOLD: {} STARS: {}",
        valueOf(QUEST_AREA), valueOf(QUEST_DAY), valueOf(CURRENT_LEVEL), valueOf(COINS), valueOf(STARS)));
    return false;
}

// Tries the current file, then the copy, and the old form only when there is no current file and
// the copy didn't load. After a damaged file and a good copy the result is Success, but the
// damaged file stays in m_unread until the next Save moves it away.
Whiteboard::LoadResult Whiteboard::Load() {
    constexpr const char* texts[] = {
        "Success", "Crc check failed", "No whiteboard file", "Exception occured"};
    m_unread.clear();
    LoadResult result = LoadFile(currentFile());
    if (result != LoadResult::Success && LoadCopy()) {
        result = LoadResult::Success;
    } else if (result == LoadResult::NoFile) {
        result = LoadOldVersion();
        if (result == LoadResult::NoFile) return result;  // a new player
        if (result != LoadResult::Success)
            m_crashes.log("<WB ERROR> Load whiteboard with OLD version failed");
    }
    if (result != LoadResult::Success)
        m_crashes.log(std::string("Load Whiteboard Failed: ") + texts[static_cast<int>(result)]);
    return result;
}

bool Whiteboard::LoadCopy() {
    if (LoadFile(copy()) != LoadResult::Success) return false;
    m_crashes.reportException("The player's state was taken from its last good copy");
    return true;
}

// Written from the values in memory, not from the file, so it should be called only when these are
// known to be good.
bool Whiteboard::KeepCopy() const { return replaceFile(copy(), fileContent()); }

Whiteboard::LoadResult Whiteboard::LoadFile(const Path& path) {
    try {
        const std::optional<Bytes> file = readFileOrThrow(path);
        if (!file) return LoadResult::NoFile;
        const std::span<const std::uint8_t> all = *file;
        // A file shorter than a digest must not be cut beyond its end. With 10 bytes, all 10 count
        // as the digest and the payload is empty; the comparison then fails because the lengths
        // differ.
        const std::size_t digestSize = std::min<std::size_t>(all.size(), Md5().size());
        const auto saved = all.first(digestSize), payload = all.subspan(digestSize);
        if (const Md5 found = md5(payload); !std::ranges::equal(saved, found)) {
            m_unread.push_back(path);
            logWarning("Whiteboard CRC check failed on comparison. Saved: {}  Found: {}", toHex(saved),
                toHex(found));
            m_crashes.reportException("WhiteBoard Crc Check Compare Failure");
            return LoadResult::CrcFailure;
        }
        // Can still throw with a matching digest, when the payload isn't in the expected form. The
        // values in memory are then unchanged.
        Deserialize(payload);
        return LoadResult::Success;
    } catch (const DataError& error) {
        m_unread.push_back(path);
        return failed(error);
    }
}

Whiteboard::LoadResult Whiteboard::failed(const DataError& error) const {
    m_crashes.reportException(std::string("Error occured during whiteboard load: ") + error.what());
    return LoadResult::Exception;
}

// The old file doesn't go into m_unread, because Save writes to another name and so never replaces
// it.
Whiteboard::LoadResult Whiteboard::LoadOldVersion() try {
    const std::optional<Bytes> file = readFileOrThrow(oldFile());
    if (!file) return LoadResult::NoFile;
    std::string saved;
    // The inner try keeps a damaged digest file from ending the load: `saved` stays empty and the
    // values are still read.
    if (const std::optional<Bytes> digest = readFile(m_folder / "integrity.data")) try {
            saved = ByteReader(*digest, "integrity.data").text();
        } catch (const DataError&) {
            m_crashes.reportException("Bad or zero lenght data is located inside integrity file");
        }
    const std::string found = toHex(md5(*file));
    if (!saved.empty() && saved != found) {
        logWarning("Integrity check failed on comparison. Saved: {}  Found: {}", saved, found);
        m_crashes.reportException("WhiteBoard Integrity Compare Failure");
    }
    Deserialize(*file);  // also when its digest is missing or wrong: better an old state than none
    // CrcFailure here doesn't mean that nothing was loaded: the values are in place, unlike after
    // a CrcFailure from LoadFile.
    return saved == found ? LoadResult::Success : LoadResult::CrcFailure;
} catch (const DataError& error) {
    return failed(error);
}

void Whiteboard::DeleteFile() {
    // The copy has to go too, or the next Load would bring the state back from it. The values in
    // memory stay, so a Save after this would write them again.
    setAside(copy());
    setAside(isThere(currentFile()) ? currentFile() : oldFile());
}
