#include "reports/BOStore.h"

#include "data/Json.h"

// Calls `work` with the queue of records. A full disk costs no records: the queue keeps in memory what it
// can't write, and tries again. A damaged file is given up.
template <class Work>
void BOStore::guard(Work work) {
    try {
        work(queue());
        m_diskIsFull = false;
    } catch (const DataError& error) {
        damaged(error);
    } catch (const std::exception& error) {
        if (!std::exchange(m_diskIsFull, true)) m_faults.emplace_back(error.what());
    }
}

void BOStore::damaged(const std::exception& error) {
    m_faults.emplace_back(error.what());
    m_queueFailedOnce = true;
    m_taken += m_reports->Count();
    m_reports.reset();
    std::error_code none;
    std::filesystem::remove(m_file, none);
}

IQueue& BOStore::queue() {
    if (m_reports) return *m_reports;
    try {
        if (!m_queueFailedOnce) m_reports = std::make_unique<PersistentQueue>(m_file);
    } catch (const std::exception& error) {
        m_queueFailedOnce = true;
        m_faults.emplace_back(error.what());
    }
    if (!m_reports) m_reports = std::make_unique<InMemoryQueue>();
    return *m_reports;
}

void BOStore::add(const std::vector<Bytes>& records) {
    for (const Bytes& record : records) guard([&](IQueue& reports) { reports.Enqueue(record); });
    take(count() - mostRecords);
    guard([](IQueue& reports) { reports.PersistOnDisk(); });
}

int BOStore::count() { return queue().Count(); }

void BOStore::close() {
    if (!dynamic_cast<PersistentQueue*>(m_reports.get())) return;
    guard([](IQueue& reports) { reports.PersistOnDisk(); });
    if (!m_diskIsFull && !m_queueFailedOnce) m_reports.reset();
}

BOStore::Batch BOStore::nextBatch() {
    Batch batch;
    guard([&](IQueue& reports) { batch.records = reports.Peek(m_batchSize); });
    batch.first = m_taken;
    std::size_t size = batch.records.size() + 1;
    for (const Bytes& record : batch.records) size += record.size();
    batch.body.reserve(size);
    for (const Bytes& record : batch.records) {
        batch.body.push_back(batch.body.empty() ? '[' : ',');
        batch.body.insert(batch.body.end(), record.begin(), record.end());
    }
    batch.body.push_back(']');
    return batch;
}

// Removes the records of a batch that have been answered. Some of them may be gone already, to make room for
// newer ones.
void BOStore::remove(const Batch& batch, int answered) {
    const auto most = static_cast<int>(batch.records.size());
    take(static_cast<int>(batch.first + std::min(answered, most) - m_taken));
}

void BOStore::take(int records) {
    if (records <= 0) return;
    guard([&](IQueue& reports) {
        const int before = reports.Count();
        m_taken += std::min(records, before);
        reports.Dequeue(records);
    });
}
