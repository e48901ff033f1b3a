#include "packs/Pack.h"

#include "base/FreeMemory.h"
#include "data/Digest.h"
#include "data/Json.h"

#include <algorithm>
#include <cstring>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zstd.h>

// The file: "UAB1", size of the table, its CRC-32, the table, the entries. The table: number of entries, then for each
// its key, type, place behind the table, stored size, size when read, and whether it is packed.

namespace {

constexpr std::string_view mark = "UAB1";
constexpr std::size_t headSize = 12;
constexpr std::size_t leastEntrySize = 19;
constexpr std::uint32_t largestEntry = 512u << 20;

using Packing = std::initializer_list<std::pair<ZSTD_cParameter, int>>;
constexpr std::size_t pageSize = 1u << 20;

// For small entries a higher level gains nothing.
const Packing packingOfSmall{{ZSTD_c_compressionLevel, 9}};
// Measured on pages of pictures, where long stretches repeat: hardly larger than at level 19, in half of its time.
const Packing packingOfPages{{ZSTD_c_compressionLevel, 18}, {ZSTD_c_strategy, ZSTD_btopt},
    {ZSTD_c_hashLog, 17}, {ZSTD_c_searchLog, 8}, {ZSTD_c_targetLength, 500}};

}  // namespace

std::shared_ptr<Pack> Pack::open(const Path& path) {
    const std::shared_ptr<Pack> pack(new Pack(path.string()));
    pack->m_file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat facts {};
    if (pack->m_file < 0 || fstat(pack->m_file, &facts) != 0) pack->fail(std::strerror(errno));
    pack->m_size = static_cast<std::uint64_t>(facts.st_size);
    pack->readTable();
    return pack;
}

std::shared_ptr<Pack> Pack::open(Bytes content, std::string name) {
    const std::shared_ptr<Pack> pack(new Pack(std::move(name)));
    pack->m_content = std::move(content);
    pack->m_size = pack->m_content.size();
    pack->readTable();
    return pack;
}

Pack::~Pack() {
    if (m_file >= 0) close(m_file);
}

void Pack::fail(std::string_view problem, std::string_view key) const {
    if (key.empty()) throw DataError(fmt::format("{}: {}", m_name, problem));
    throw DataError(fmt::format("{}: '{}': {}", m_name, key, problem));
}

void Pack::readAt(std::uint64_t place, std::span<std::uint8_t> into) const {
    if (place > m_size || into.size() > m_size - place) fail("is cut off");
    if (m_file < 0) {
        std::copy_n(m_content.begin() + static_cast<std::ptrdiff_t>(place), into.size(), into.begin());
        return;
    }
    while (!into.empty()) {
        const ssize_t got = pread(m_file, into.data(), into.size(), static_cast<off_t>(place));
        if (got < 0 && errno == EINTR) continue;
        if (got <= 0) fail(got < 0 ? std::strerror(errno) : "was cut off while it was open");
        into = into.subspan(static_cast<std::size_t>(got));
        place += static_cast<std::uint64_t>(got);
    }
}

void Pack::readTable() {
    std::array<std::uint8_t, headSize> headBytes{};
    if (m_size < headSize) fail("is no pack");
    readAt(0, headBytes);
    ByteReader head(headBytes, m_name);
    if (textOf(head.bytes(mark.size())) != mark) fail("is no pack");
    const std::uint32_t tableSize = head.u32(), tableCrc = head.u32();
    if (tableSize > m_size - headSize) fail("is cut off");
    m_table.resize(tableSize);
    readAt(headSize, m_table);
    if (crc32(m_table) != tableCrc) fail("its table of keys is damaged");

    const std::uint64_t begin = headSize + tableSize;
    ByteReader in(m_table, m_name);
    m_entries.resize(in.count(leastEntrySize));
    for (Entry& entry : m_entries) {
        entry.key = textOf(in.bytes(in.u16()));
        entry.type = textOf(in.bytes(in.u8()));
        entry.place = begin + std::min(in.u64(), m_size);
        entry.stored = in.u32();
        entry.size = in.u32();
        entry.packed = in.u8() != 0;
        if (entry.place > m_size || entry.stored > m_size - entry.place) fail("is cut off", entry.key);
        if (entry.size > largestEntry || (!entry.packed && entry.size != entry.stored))
            fail("its size can't be right", entry.key);
        if (&entry != m_entries.data() && !((&entry)[-1].key < entry.key))
            fail("its keys are not in order", entry.key);
    }
}

const Pack::Entry* Pack::find(std::string_view key) const {
    const auto found = std::ranges::lower_bound(m_entries, key, {}, &Entry::key);
    return found != m_entries.end() && found->key == key ? &*found : nullptr;
}

std::vector<std::string_view> Pack::keys() const {
    std::vector<std::string_view> keys(m_entries.size());
    std::ranges::transform(m_entries, keys.begin(), &Entry::key);
    return keys;
}

std::string_view Pack::type(std::string_view key) const {
    const Entry* entry = find(key);
    return entry ? entry->type : std::string_view();
}

std::optional<Bytes> Pack::read(std::string_view key, Bytes room) const {
    const Entry* entry = find(key);
    if (!entry) return {};
    Bytes stored(entry->stored);
    readAt(entry->place, stored);
    if (!entry->packed) return stored;
    Bytes content = room.capacity() >= entry->size ? std::move(room) : Bytes();
    if (content.capacity() < entry->size && entry->size >= pageSize) {
        content.reserve(entry->size);
        takeLargePages(content.data(), entry->size);
    }
    content.resize(entry->size);
    // Kept, since making one takes longer than most entries.
    thread_local const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> unpacker(
        ZSTD_createDCtx(), ZSTD_freeDCtx);
    const std::size_t size =
        ZSTD_decompressDCtx(unpacker.get(), content.data(), content.size(), stored.data(), stored.size());
    if (ZSTD_isError(size)) fail(ZSTD_getErrorName(size), key);
    if (size != content.size()) fail("is shorter than its table says", key);
    return content;
}

PackedEntry Pack::packed(std::string_view key) const {
    const Entry* entry = find(key);
    if (!entry) fail("is missing", key);
    PackedEntry result{std::string(entry->type), entry->size, entry->packed, Bytes(entry->stored)};
    readAt(entry->place, result.stored);
    return result;
}

std::optional<Picture> Pack::picture(std::string_view key, Bytes room) const {
    std::optional<Bytes> content = read(key, std::move(room));
    if (!content) return {};
    return pictureFrom(std::move(*content), fmt::format("{}: '{}'", m_name, key));
}

std::shared_ptr<const std::string> Pack::text(std::string_view key) {
    if (const auto kept = m_texts.find(key); kept != m_texts.end()) return kept->second;
    const Entry* entry = find(key);
    if (!entry) return {};
    return m_texts[entry->key] = std::make_shared<const std::string>(textOf(*read(key)));
}

PackedEntry PackWriter::entry(std::string type, std::span<const std::uint8_t> content) {
    if (type.size() > 0xff || content.size() > largestEntry)
        throw DataError("a pack's entry has a type or a size beyond what it holds");
    // Kept, since its tables are many times as large as most entries.
    thread_local const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> packer(
        ZSTD_createCCtx(), ZSTD_freeCCtx);
    ZSTD_CCtx_reset(packer.get(), ZSTD_reset_session_and_parameters);
    ZSTD_CCtx_setParameter(packer.get(), ZSTD_c_checksumFlag, 1);
    for (const auto& [what, value] : content.size() < pageSize ? packingOfSmall : packingOfPages)
        ZSTD_CCtx_setParameter(packer.get(), what, value);
    Bytes packed(ZSTD_compressBound(content.size()));
    const std::size_t size =
        ZSTD_compress2(packer.get(), packed.data(), packed.size(), content.data(), content.size());
    if (ZSTD_isError(size)) throw DataError(ZSTD_getErrorName(size));
    const bool pays = size < content.size() - content.size() / 10;
    if (pays)
        packed.resize(size);
    else
        packed.assign(content.begin(), content.end());
    packed.shrink_to_fit();
    return {std::move(type), static_cast<std::uint32_t>(content.size()), pays, std::move(packed)};
}

void PackWriter::add(std::string key, std::shared_ptr<const PackedEntry> entry) {
    if (key.empty() || key.size() > 0xffff)
        throw DataError(fmt::format("'{}' is no key that a pack holds", key));
    if (m_entries.contains(key)) throw DataError(fmt::format("'{}' is in the pack twice", key));
    m_entries[std::move(key)] = std::move(entry);
}

Bytes PackWriter::finish() const {
    ByteWriter table;
    table.i32(static_cast<std::int32_t>(m_entries.size()));
    std::uint64_t place = 0;
    for (const auto& [key, entry] : m_entries) {
        table.u16(static_cast<std::uint16_t>(key.size()));
        table.bytes(bytesOf(key));
        table.u8(static_cast<std::uint8_t>(entry->type.size()));
        table.bytes(bytesOf(entry->type));
        table.u64(place);
        table.u32(static_cast<std::uint32_t>(entry->stored.size()));
        table.u32(entry->size);
        table.u8(entry->packed);
        place += entry->stored.size();
    }
    ByteWriter out;
    out.reserve(headSize + table.written().size() + place);
    out.bytes(bytesOf(mark));
    out.u32(static_cast<std::uint32_t>(table.written().size()));
    out.u32(crc32(table.written()));
    out.bytes(table.written());
    for (const auto& [key, entry] : m_entries) out.bytes(entry->stored);
    return out.take();
}
