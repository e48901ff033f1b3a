#include "packs/Pack.h"

#include "base/FreeMemory.h"
#include "data/Digest.h"
#include "data/Json.h"
#include "time/Parallel.h"

#include <algorithm>
#include <cstring>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zstd.h>

// The form of the file: "UAB1", size of the table, its CRC-32, the table, the entries.
//
// The table is packed unless it is tiny. It holds the number of entries, then for each entry its key, type,
// place behind the table, stored size, unpacked size, and form. For an entry in a block, place and stored
// size are those of the block; behind the form follow the entry's place in the unpacked block, and the
// unpacked size of the block.

namespace {

constexpr std::string_view mark = "UAB1";
constexpr std::size_t headSize = 12;
constexpr std::size_t leastEntrySize = 19;
constexpr std::uint32_t largestEntry = 512u << 20, largestTable = 64u << 20;
constexpr std::uint32_t blockSize = 128u << 10, tiny = 1u << 10;

using Packing = std::initializer_list<std::pair<ZSTD_cParameter, int>>;
constexpr std::size_t pageSize = 1u << 20;

// Compression levels above 9 gain nothing for small entries, but a tenth for blocks of them.
const Packing packingOfSmall{{ZSTD_c_compressionLevel, 9}};
const Packing packingOfBlocks{{ZSTD_c_compressionLevel, 19}};
// Settings for pages of pictures, in which long stretches repeat. By measurement, pages get hardly larger
// than at level 19, and packing takes half the time.
const Packing packingOfPages{{ZSTD_c_compressionLevel, 18}, {ZSTD_c_strategy, ZSTD_btopt},
    {ZSTD_c_hashLog, 17}, {ZSTD_c_searchLog, 8}, {ZSTD_c_targetLength, 500}};

Bytes pack(std::span<const std::uint8_t> content, const Packing& packing) {
    // The packer is kept, since its tables are many times as large as most entries.
    thread_local const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> packer(
        ZSTD_createCCtx(), ZSTD_freeCCtx);
    ZSTD_CCtx_reset(packer.get(), ZSTD_reset_session_and_parameters);
    ZSTD_CCtx_setParameter(packer.get(), ZSTD_c_checksumFlag, 1);
    for (const auto& [what, value] : packing) ZSTD_CCtx_setParameter(packer.get(), what, value);
    Bytes packed(ZSTD_compressBound(content.size()));
    const std::size_t size =
        ZSTD_compress2(packer.get(), packed.data(), packed.size(), content.data(), content.size());
    if (ZSTD_isError(size)) throw DataError(ZSTD_getErrorName(size));
    packed.resize(size);
    packed.shrink_to_fit();
    return packed;
}

// Unpacks into `content`, which already has the right size. Returns what is wrong, if anything is.
std::string_view unpackInto(std::span<std::uint8_t> content, std::span<const std::uint8_t> packed) {
    // The unpacker is kept, since making one takes longer than unpacking most entries.
    thread_local const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> unpacker(
        ZSTD_createDCtx(), ZSTD_freeDCtx);
    const std::size_t size =
        ZSTD_decompressDCtx(unpacker.get(), content.data(), content.size(), packed.data(), packed.size());
    if (ZSTD_isError(size)) return ZSTD_getErrorName(size);
    return size == content.size() ? "" : "is shorter than its table says";
}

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
    if (const auto size = ZSTD_getFrameContentSize(m_table.data(), m_table.size());
        size != ZSTD_CONTENTSIZE_ERROR) {
        if (size > largestTable) fail("its table of keys is too large");
        Bytes table(size);
        if (const std::string_view problem = unpackInto(table, m_table); !problem.empty()) fail(problem);
        m_table = std::move(table);
    }

    const std::uint64_t begin = headSize + tableSize;
    ByteReader in(m_table, m_name);
    m_entries.resize(in.count(leastEntrySize));
    for (Entry& entry : m_entries) {
        entry.key = textOf(in.bytes(in.u16()));
        entry.type = textOf(in.bytes(in.u8()));
        entry.place = begin + std::min(in.u64(), m_size);
        entry.stored = in.u32();
        entry.size = in.u32();
        entry.form = static_cast<Form>(in.u8());
        if (entry.form == Form::inBlock) {
            entry.from = in.u32();
            entry.blockSize = in.u32();
        }
        if (entry.place > m_size || entry.stored > m_size - entry.place) fail("is cut off", entry.key);
        if (entry.form > Form::inBlock || entry.size > largestEntry ||
            (entry.form == Form::plain && entry.size != entry.stored) ||
            (entry.form == Form::inBlock && (entry.blockSize > blockSize || entry.from > entry.blockSize ||
                                                entry.size > entry.blockSize - entry.from)))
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

Bytes Pack::unpack(const Entry& entry, std::uint32_t size, Bytes room) const {
    Bytes stored(entry.stored);
    readAt(entry.place, stored);
    Bytes content = room.capacity() >= size ? std::move(room) : Bytes();
    if (content.capacity() < size && size >= pageSize) {
        content.reserve(size);
        takeLargePages(content.data(), size);
    }
    content.resize(size);
    if (const std::string_view problem = unpackInto(content, stored); !problem.empty())
        fail(problem, entry.key);
    return content;
}

// The last blocks are kept, since things that are read together, such as a template and its pictures, often
// lie in the same ones.
std::shared_ptr<const Bytes> Pack::blockOf(const Entry& entry) const {
    constexpr std::size_t kept = 4;
    const std::scoped_lock inUse(m_blocksInUse);
    auto block = std::ranges::find(m_blocks, entry.place, &Block::place);
    if (block == m_blocks.end()) {
        if (m_blocks.size() == kept) m_blocks.pop_back();
        auto content = std::make_shared<const Bytes>(unpack(entry, entry.blockSize));
        block = m_blocks.insert(m_blocks.end(), {entry.place, std::move(content)});
    }
    std::rotate(m_blocks.begin(), block, block + 1);
    return m_blocks.front().content;
}

std::optional<Bytes> Pack::read(std::string_view key, Bytes room) const {
    const Entry* entry = find(key);
    if (!entry) return {};
    if (entry->form == Form::packed) return unpack(*entry, entry->size, std::move(room));
    if (entry->form == Form::inBlock) {
        const std::shared_ptr<const Bytes> block = blockOf(*entry);
        if (block->size() != entry->blockSize) fail("is in a block of another size", key);
        const auto from = block->begin() + entry->from;
        return Bytes(from, from + entry->size);
    }
    Bytes stored(entry->stored);
    readAt(entry->place, stored);
    return stored;
}

PackedEntry Pack::packed(std::string_view key) const {
    const Entry* entry = find(key);
    if (!entry) fail("is missing", key);
    if (entry->form == Form::inBlock) return PackWriter::entry(std::string(entry->type), *read(key));
    PackedEntry result{
        std::string(entry->type), entry->size, entry->form == Form::packed, Bytes(entry->stored)};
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
    Bytes packed = pack(content, content.size() < pageSize ? packingOfSmall : packingOfPages);
    const bool pays = packed.size() < content.size() - content.size() / 10;
    if (!pays) packed.assign(content.begin(), content.end());
    return {std::move(type), static_cast<std::uint32_t>(content.size()), pays, std::move(packed)};
}

void PackWriter::add(std::string key, std::shared_ptr<const PackedEntry> entry) {
    if (key.empty() || key.size() > 0xffff)
        throw DataError(fmt::format("'{}' is no key that a pack holds", key));
    if (m_entries.contains(key)) throw DataError(fmt::format("'{}' is in the pack twice", key));
    m_entries[std::move(key)] = std::move(entry);
}

namespace {

// Blocks take small entries if packing makes them smaller, and all tiny entries.
bool goesIntoBlock(const PackedEntry& entry) {
    return entry.size <= blockSize / 2 && (entry.packed || entry.size < tiny);
}

template <class Entries>
Bytes tableOf(const Entries& entries) {
    ByteWriter table;
    table.i32(static_cast<std::int32_t>(entries.size()));
    for (const auto& entry : entries) {
        table.u16(static_cast<std::uint16_t>(entry.key.size()));
        table.bytes(bytesOf(entry.key));
        table.u8(static_cast<std::uint8_t>(entry.type.size()));
        table.bytes(bytesOf(entry.type));
        table.u64(entry.place);
        table.u32(entry.stored);
        table.u32(entry.size);
        table.u8(static_cast<std::uint8_t>(entry.form));
        using Form = decltype(entry.form);
        if (entry.form != Form::inBlock) continue;
        table.u32(entry.from);
        table.u32(entry.blockSize);
    }
    return table.take();
}

}  // namespace

Bytes PackWriter::finish() const {
    // What follows the table: single entries, and blocks with several.
    struct Part {
        const Bytes* entry = nullptr;
        Bytes block;
        std::vector<std::size_t> rows;  // those whose content it holds
    };
    std::vector<Pack::Entry> rows;
    std::vector<Part> parts;
    Part open;  // the block that takes the next small entries
    const auto closeBlock = [&] {
        if (!open.rows.empty()) parts.push_back(std::exchange(open, {}));
    };
    for (const auto& [key, entry] : m_entries) {
        Pack::Entry& row =
            rows.emplace_back(Pack::Entry{.key = key, .type = entry->type, .size = entry->size});
        if (!goesIntoBlock(*entry)) {
            row.form = entry->packed ? Pack::Form::packed : Pack::Form::plain;
            parts.push_back({.entry = &entry->stored, .rows = {rows.size() - 1}});
            continue;
        }
        if (open.block.size() + entry->size > blockSize) closeBlock();
        row.form = Pack::Form::inBlock;
        row.from = static_cast<std::uint32_t>(open.block.size());
        open.rows.push_back(rows.size() - 1);
        open.block.resize(open.block.size() + entry->size);
        const std::span place = std::span(open.block).last(entry->size);
        if (!entry->packed)
            std::ranges::copy(entry->stored, place.begin());
        else if (const std::string_view problem = unpackInto(place, entry->stored); !problem.empty())
            throw DataError(fmt::format("'{}': {}", key, problem));
    }
    closeBlock();
    eachInParallel(parts.size(), [&](std::size_t i) {
        if (parts[i].entry) return;
        for (const std::size_t row : parts[i].rows)
            rows[row].blockSize = static_cast<std::uint32_t>(parts[i].block.size());
        parts[i].block = pack(parts[i].block, packingOfBlocks);
    });
    Bytes content;
    for (const Part& part : parts) {
        const Bytes& stored = part.entry ? *part.entry : part.block;
        for (const std::size_t row : part.rows) {
            rows[row].place = content.size();
            rows[row].stored = static_cast<std::uint32_t>(stored.size());
        }
        content.insert(content.end(), stored.begin(), stored.end());
    }

    Bytes table = tableOf(rows);
    if (table.size() >= tiny) table = pack(table, packingOfBlocks);
    ByteWriter out;
    out.reserve(headSize + table.size() + content.size());
    out.bytes(bytesOf(mark));
    out.u32(static_cast<std::uint32_t>(table.size()));
    out.u32(crc32(table));
    out.bytes(table);
    out.bytes(content);
    return out.take();
}
