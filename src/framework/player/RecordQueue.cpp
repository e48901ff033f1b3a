#include "player/RecordQueue.h"

#include "base/Faults.h"
#include "data/Json.h"

#include <fmt/format.h>

#include <algorithm>

namespace {
constexpr std::size_t m_tailMaxSize = 20;
constexpr std::int64_t m_stateSize = 16;
constexpr std::int64_t m_mostInVain = 1 << 20;  // bytes of removed records that may stay in the file
constexpr std::uint32_t m_statePrefix = 0x52A2E000;
constexpr std::uint32_t m_bytesPrefix = 0xDA2A0000;
}  // namespace

void InMemoryQueue::Dequeue(int count) {
    for (; count > 0 && !m_queue.empty(); --count) m_queue.pop_front();
}

std::vector<Bytes> InMemoryQueue::Peek(int count) {
    const int there = std::clamp(count, 0, Count());
    return {m_queue.begin(), m_queue.begin() + there};
}

PersistentQueue::PersistentQueue(Path path) : m_path(std::move(path)) {
    open(false);
    readState();
}

PersistentQueue::~PersistentQueue() {
    guarded("record queue", nullptr, [this] { PersistOnDisk(); });
}

void PersistentQueue::open(bool empty) {
    if (m_file.is_open()) m_file.close();
    m_file.clear();
    if (empty || !std::filesystem::exists(m_path)) std::ofstream(m_path, std::ios::trunc);
    m_file.open(m_path, std::ios::in | std::ios::out | std::ios::binary);
    if (!m_file) throw std::runtime_error(m_path.string() + " can't be opened");
}

Bytes PersistentQueue::readFrom(std::int64_t place, std::size_t size) {
    const auto length = static_cast<std::int64_t>(std::filesystem::file_size(m_path));
    if (place < 0 || place > length || size > static_cast<std::size_t>(length - place))
        throw DataError(fmt::format("{}: nothing to read at {} of {}", m_path.string(), place, length));
    Bytes bytes(size);
    m_file.clear();
    m_file.seekg(place);
    m_file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(size));
    return bytes;
}

void PersistentQueue::readState() {
    const auto length = static_cast<std::int64_t>(std::filesystem::file_size(m_path));
    if (length == 0 || takeState(length - m_stateSize)) return;
    const std::int64_t last = lastStateWithin(length);
    if (last < 0 || !takeState(last)) return Clear();
    m_file.close();
    std::filesystem::resize_file(m_path, static_cast<std::uintmax_t>(last + m_stateSize));
    open(false);
}

bool PersistentQueue::takeState(std::int64_t place) {
    try {
        const Bytes state = readFrom(place, m_stateSize);
        ByteReader reader(state, m_path.native());
        const bool marked = reader.u32() == m_statePrefix;
        m_offset = m_readAt = reader.i64();
        m_count = reader.i32();
        return marked && m_count >= 0 && m_offset >= 0 && m_offset <= place;
    } catch (const DataError&) {
        return false;
    }
}

// The place of the last whole trailer. If a write was cut off, only the records that it was to add are lost.
std::int64_t PersistentQueue::lastStateWithin(std::int64_t length) {
    std::int64_t last = -1;
    for (std::int64_t place = 0; place + m_stateSize <= length;) {
        const Bytes mark = readFrom(place, 8);
        ByteReader reader(mark, m_path.native());
        const std::uint32_t prefix = reader.u32();
        const std::int64_t size = reader.i32();
        if (prefix == m_statePrefix)
            last = std::exchange(place, place + m_stateSize);
        else if (prefix == m_bytesPrefix && size >= 0)
            place += 8 + size;
        else
            break;
    }
    return last;
}

void PersistentQueue::Enqueue(Bytes record) {
    m_tail.push_back(std::move(record));
    ++m_count;
    m_changed = true;
    if (m_tail.size() > m_tailMaxSize) PersistOnDisk();
}

void PersistentQueue::PersistOnDisk() {
    if (!m_changed) return;
    ByteWriter out;
    for (const Bytes& record : m_tail) {
        out.u32(m_bytesPrefix);
        out.i32(static_cast<std::int32_t>(record.size()));
        out.bytes(record);
    }
    out.u32(m_statePrefix);
    out.i64(m_offset);
    out.i32(m_count);
    const std::uintmax_t before = std::filesystem::file_size(m_path);
    m_file.clear();
    m_file.seekp(0, std::ios::end);
    m_file.write(reinterpret_cast<const char*>(out.written().data()),
        static_cast<std::streamsize>(out.written().size()));
    if (!m_file.flush()) {  // a full disk: what was there before stays readable
        m_file.close();
        std::filesystem::resize_file(m_path, before);
        open(false);
        throw std::runtime_error(m_path.string() + " can't be written");
    }
    m_tail.clear();
    m_changed = false;
}

// Fills `m_head` with up to `count` records from the file, and skips the trailers between them.
void PersistentQueue::readAhead(int count) {
    const int there = std::min(count, m_count - static_cast<int>(m_tail.size()));
    const auto fail = [&](std::string_view what) {
        const std::uintmax_t length = std::filesystem::file_size(m_path);
        throw DataError(
            fmt::format("Exception {}, m_count={}, m_head.Count={}, m_tail.Count={},  count={}, i={}, "
                        "readerPos={}, readerLen={}, writerPos={}",
                what, m_count, m_head.size(), m_tail.size(), count, m_head.size(), m_readAt, length, length));
    };
    while (static_cast<int>(m_head.size()) < there) {
        Bytes mark;
        try {
            mark = readFrom(m_readAt, 8);
        } catch (const DataError& error) {
            fail(fmt::format("reading prefix:{}", error.what()));
        }
        ByteReader reader(mark, m_path.native());
        const std::uint32_t prefix = reader.u32();
        if (prefix == m_statePrefix) {
            m_readAt += m_stateSize;
            continue;
        }
        const std::int64_t size = reader.i32();
        if (prefix != m_bytesPrefix || size < 0) fail(fmt::format("- wrong prefix:{}", prefix));
        Bytes record = readFrom(m_readAt + 8, static_cast<std::size_t>(size));
        m_readAt += 8 + size;
        m_head.push_back({std::move(record), m_readAt});
    }
}

// Returns first the records that the file holds, then those that aren't in it yet. The latter aren't written
// for this, since the disk may be full.
std::vector<Bytes> PersistentQueue::Peek(int count) {
    readAhead(count);
    std::vector<Bytes> result;
    for (const BytesOffset& record : m_head)
        if (static_cast<int>(result.size()) < count) result.push_back(record.bytes);
    for (const Bytes& record : m_tail)
        if (static_cast<int>(result.size()) < count) result.push_back(record);
    return result;
}

void PersistentQueue::Dequeue(int count) {
    readAhead(count);
    for (; count > 0 && !m_head.empty(); --count) {
        m_offset = m_head.front().offset;
        m_head.pop_front();
        --m_count;
    }
    for (; count > 0 && !m_tail.empty(); --count) {
        m_tail.pop_front();
        --m_count;
    }
    m_changed = true;
    if (m_count == 0) {  // nothing left to keep: the file begins anew
        m_offset = m_readAt = 0;
        open(true);
    }
    PersistOnDisk();
    if (m_offset > m_mostInVain) dropWhatWasTaken();
}

// Removes taken records from the file. Otherwise it would grow for ever if the queue is never empty.
void PersistentQueue::dropWhatWasTaken() {
    const auto length = static_cast<std::int64_t>(std::filesystem::file_size(m_path));
    if (m_offset < length / 2) return;
    Bytes left = readFrom(m_offset, static_cast<std::size_t>(length - m_offset));
    ByteWriter state;
    state.u32(m_statePrefix);
    state.i64(0);
    state.i32(m_count);
    left.insert(left.end(), state.written().begin(), state.written().end());
    m_file.close();
    if (replaceFile(m_path, left, Flush::bySystem)) {
        m_readAt -= m_offset;
        for (BytesOffset& record : m_head) record.offset -= m_offset;
        m_offset = 0;
    }
    open(false);
}

void PersistentQueue::Clear() {
    m_head.clear();
    m_tail.clear();
    m_offset = m_readAt = 0;
    m_count = 0;
    m_changed = false;
    open(true);
}
