#include "PersistentQueueTest.h"

#include "base/Log.h"
#include "data/Digest.h"
#include "scene/Scene.h"

#include <optional>

namespace {

constexpr std::size_t FOOTER_SIZE = 8;  // each record ends with its CRC-32 and its number

std::uint32_t numberOf(const Bytes& record) {
    const std::span<const std::uint8_t> bytes = record;
    ByteReader footer(bytes.last(4), "a record");
    return footer.u32();
}

}  // namespace

void PersistentQueueTest::start() { open(); }

// Opens the file. New records are numbered from the last record in it.
void PersistentQueueTest::open() {
    m_reports = std::make_unique<PersistentQueue>(folder / TEST_FILE);
    const std::vector<Bytes> all = m_reports->Peek(m_reports->Count());
    validate(all);
    if (!all.empty() && all.back().size() > FOOTER_SIZE) m_logIdx = numberOf(all.back());
}

// Simulates a crash: records that were only in memory are lost. Closing the queue writes them into its file,
// so the file's earlier content is put back.
void PersistentQueueTest::crash() {
    ++m_crashes;
    const Bytes left = readFile(folder / TEST_FILE).value();
    m_reports.reset();
    replaceFile(folder / TEST_FILE, left, Flush::bySystem);
    m_sending = 0;
    open();
}

void PersistentQueueTest::addMessages(int count) {
    for (; count > 0; --count) {
        Bytes payload(static_cast<std::size_t>(random.range(20, 100)));
        for (std::uint8_t& byte : payload) byte = static_cast<std::uint8_t>(random.range(0, 256));
        ByteWriter record;
        record.bytes(payload);
        record.u32(crc32(payload));
        record.u32(++m_logIdx);
        m_reports->Enqueue(record.take());
    }
}

void PersistentQueueTest::validate(const std::vector<Bytes>& records) {
    std::optional<std::uint32_t> last;
    for (const Bytes& record : records) {
        if (record.size() <= FOOTER_SIZE) return logError("a record of {} bytes came back", record.size());
        const std::span<const std::uint8_t> bytes = record;
        const auto payload = bytes.first(bytes.size() - FOOTER_SIZE);
        ByteReader footer(bytes.last(FOOTER_SIZE), "a record");
        if (footer.u32() != crc32(payload)) logError("record {} came back changed", numberOf(record));
        const std::uint32_t number = footer.u32();
        if (last && number != *last + 1) logError("record {} follows {}", number, *last);
        last = number;
    }
}

// Starts to send records. They are removed once they have arrived, even if the file was closed and
// opened meanwhile.
void PersistentQueueTest::processReports(int count) {
    const std::vector<Bytes> batch = m_reports->Peek(count);
    validate(batch);
    m_sending = static_cast<int>(batch.size());
    m_sentAt = scene().clock().game();
}

void PersistentQueueTest::frame() {
    constexpr Seconds onTheWay = 0.03;
    const auto chance = [this](int of) { return random.range(0, of) == 0; };
    if (m_sending > 0 && scene().clock().game() - m_sentAt >= onTheWay)
        m_reports->Dequeue(std::exchange(m_sending, 0));
    if (chance(10)) {
        m_reports->Dequeue(m_reports->Count());
        addMessages(5);
        validate(m_reports->Peek(5));
        addMessages(5);
        m_reports->Dequeue(5);
        crash();
    }
    if (chance(10)) {
        m_reports.reset();
        open();
    }
    if (chance(2)) addMessages(random.range(10, 100));
    if (m_sending == 0 && m_reports->Count() > 0)
        processReports(chance(2) ? random.range(1, 5) : m_reports->Count() + random.range(1, 20));
}
