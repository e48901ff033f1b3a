// How the player's state is kept: an MD5 of the rest, the values, the three names. An older form, with its digest in a
// file of its own, is still read.

#include "base/Log.h"
#include "data/Digest.h"
#include "data/Json.h"
#include "player/Whiteboard.h"

#include <unordered_set>

using enum WhiteboardPredefinedId;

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
        if (in.left() > 0) name = in.text();  // old files may end before them

    // All of it could be read; only now does anything change.
    std::unordered_set<std::string> read;
    for (const auto& [key, value] : values) {
        SetKeyValue(key, value);
        read.insert(key);
    }
    std::erase_if(m_items, [&](const auto& item) { return !read.contains(item.first); });
    std::erase_if(m_order, [&](const auto& item) { return !read.contains(item.first); });
    PlayerName = names[0], SealName = names[1], FlowerName = names[2];
}

void Whiteboard::Save() const {
    const Bytes payload = Serialize();
    ByteWriter out;
    out.bytes(md5(payload));
    out.bytes(payload);
    if (replaceFile(currentFile(), out.written(), Flush::bySystem)) return;
    m_crashes.log(fmt::format(
        "SaveWhiteboardContentsToFile Failed: <WB ERROR> save whiteboard failed, User Data  AREA: {} "
        "CHAPTER: {} LEVEL: {} GOLD: {} STARS: {}",
        valueOf(QUEST_AREA), valueOf(QUEST_DAY), valueOf(CURRENT_LEVEL), valueOf(COINS), valueOf(STARS)));
}

Whiteboard::LoadResult Whiteboard::Load() {
    constexpr const char* texts[] = {
        "Success", "Crc check failed", "No whiteboard file", "Exception occured"};
    LoadResult result = LoadResult::Success;
    try {
        if (const std::optional<Bytes> file = readFile(currentFile())) {
            const std::span<const std::uint8_t> all = *file;
            const std::size_t digestSize = std::min<std::size_t>(all.size(), Md5().size());
            const auto saved = all.first(digestSize), payload = all.subspan(digestSize);
            if (const Md5 found = md5(payload);
                saved.size() == found.size() && std::ranges::equal(saved, found)) {
                Deserialize(payload);
            } else {
                result = LoadResult::CrcFailure;
                logWarning("Whiteboard CRC check failed on comparison. Saved: {}  Found: {}", toHex(saved),
                    toHex(found));
                m_crashes.reportException("WhiteBoard Crc Check Compare Failure");
            }
        } else {
            result = LoadOldVersion();
            if (result != LoadResult::Success) logInfo("<WB ERROR> Load whiteboard with OLD version failed");
        }
    } catch (const DataError& error) {
        result = LoadResult::Exception;
        m_crashes.reportException(std::string("Error occured during whiteboard load: ") + error.what());
    }
    if (result != LoadResult::Success) logInfo("Load Whiteboard Failed: {}", texts[static_cast<int>(result)]);
    return result;
}

Whiteboard::LoadResult Whiteboard::LoadOldVersion() {
    const std::optional<Bytes> file = readFile(oldFile());
    if (!file) return LoadResult::NoFile;
    std::string saved;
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
    return saved == found ? LoadResult::Success : LoadResult::CrcFailure;
}

void Whiteboard::DeleteFile() const {
    removeAll(std::filesystem::exists(currentFile()) ? currentFile() : oldFile());
}
