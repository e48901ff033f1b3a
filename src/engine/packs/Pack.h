#pragma once

#include "files/Files.h"
#include "packs/Picture.h"

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

// An entry outside of a pack, compressed where that pays.
struct PackedEntry {
    std::string type;
    std::uint32_t size;
    bool packed;
    Bytes stored;
};

// A packed file (".uab"): templates, pictures, sounds and texts by key, each with the name of its type.
//
// Opening reads only the table of keys; entries are read when they are asked for, from any thread. Small
// entries are packed together in blocks, since neighbours are much alike. A pack that is cut off or damaged
// throws a DataError, which names the file, the key and the reason.
class Pack : public std::enable_shared_from_this<Pack> {
public:
    static std::shared_ptr<Pack> open(const Path& path);
    static std::shared_ptr<Pack> open(Bytes content, std::string name);  // `name` stands in messages
    ~Pack();
    Pack(const Pack&) = delete;
    Pack& operator=(const Pack&) = delete;

    [[nodiscard]] const std::string& name() const { return m_name; }
    [[nodiscard]] bool isFile() const { return m_file >= 0; }  // otherwise all of it lies in memory
    [[nodiscard]] std::vector<std::string_view> keys() const;  // sorted; they live as long as the pack
    [[nodiscard]] bool has(std::string_view key) const { return find(key) != nullptr; }
    [[nodiscard]] std::string_view type(std::string_view key) const;  // empty when there is no such key

    // Reads an entry. Returns none if there is no such key. `room` is memory that nobody needs any more: it
    // is used again, since fresh memory costs more time than unpacking.
    [[nodiscard]] std::optional<Bytes> read(std::string_view key, Bytes room = {}) const;
    [[nodiscard]] std::optional<Picture> picture(std::string_view key, Bytes room = {}) const;
    // The entry in the form in which PackWriter takes it. The key has to exist.
    [[nodiscard]] PackedEntry packed(std::string_view key) const;
    // Texts are kept once they were read, so that asking again is quick. Main thread only.
    [[nodiscard]] std::shared_ptr<const std::string> text(std::string_view key);

private:
    friend class PackWriter;
    enum class Form : std::uint8_t { plain, packed, inBlock };
    struct Entry {
        std::string_view key, type;
        std::uint64_t place = 0;
        std::uint32_t stored = 0, size = 0;
        Form form = Form::plain;
        // Only for an entry in a block: its place in the unpacked block, and the size of that block. `place`
        // and `stored` are then those of the block.
        std::uint32_t from = 0, blockSize = 0;
    };
    struct Block {
        std::uint64_t place;
        std::shared_ptr<const Bytes> content;
    };
    explicit Pack(std::string name) : m_name(std::move(name)) {}
    void readTable();
    void readAt(std::uint64_t place, std::span<std::uint8_t> into) const;
    [[nodiscard]] const Entry* find(std::string_view key) const;
    [[nodiscard]] Bytes unpack(const Entry& entry, std::uint32_t size, Bytes room = {}) const;
    [[nodiscard]] std::shared_ptr<const Bytes> blockOf(const Entry& entry) const;
    [[noreturn]] void fail(std::string_view problem, std::string_view key = {}) const;

    std::string m_name;
    int m_file = -1;  // -1: all of it lies in `m_content`
    Bytes m_content;
    std::uint64_t m_size = 0;
    Bytes m_table;
    std::vector<Entry> m_entries;  // sorted by key
    std::unordered_map<std::string_view, std::shared_ptr<const std::string>> m_texts;
    mutable std::mutex m_blocksInUse;
    mutable std::vector<Block> m_blocks;  // the last few blocks, the latest first
};

// Makes a pack. The same entries give the same bytes, in whatever order they were added.
class PackWriter {
public:
    // Compresses an entry. This is slow, so several entries may be compressed at once before they are added.
    [[nodiscard]] static PackedEntry entry(std::string type, std::span<const std::uint8_t> content);
    // Throws when the key is taken.
    void add(std::string key, std::shared_ptr<const PackedEntry> entry);
    void add(std::string key, std::string type, std::span<const std::uint8_t> content) {
        add(std::move(key), std::make_shared<PackedEntry>(entry(std::move(type), content)));
    }
    void add(std::string key, std::string type, std::string_view text) {
        add(std::move(key), std::move(type), bytesOf(text));
    }
    void add(std::string key, const Picture& picture) {
        add(std::move(key), "picture", packedPicture(picture));
    }
    [[nodiscard]] Bytes finish() const;

private:
    std::map<std::string, std::shared_ptr<const PackedEntry>> m_entries;
};
