#pragma once

#include "player/RecordQueue.h"

#include <memory>
#include <string>

// The records that are still to be sent, kept on the disk. Since the disk is slow, only a worker uses this
// class, and only one at a time.
class BOStore {
public:
    static constexpr int m_batchSize = 20;
    static constexpr int mostRecords = 10'000;  // only the newest are kept

    explicit BOStore(Path file) : m_file(std::move(file)) {}

    void add(const std::vector<Bytes>& records);
    [[nodiscard]] int count();
    void close();  // completes the file; it is opened again when needed

    // The oldest records, as one JSON array.
    struct Batch {
        std::vector<Bytes> records;
        std::int64_t first = 0;  // how many records had left the store before these
        Bytes body;
        std::string url = {};  // the address to send it to
    };
    [[nodiscard]] Batch nextBatch();
    // Removes the first `answered` records, which have arrived.
    void remove(const Batch& batch, int answered);

    // The faults since the last call.
    [[nodiscard]] std::vector<std::string> takeFaults() { return std::exchange(m_faults, {}); }

private:
    IQueue& queue();
    void take(int count);
    void damaged(const std::exception& error);
    template <class Work>
    void guard(Work work);

    Path m_file;
    std::unique_ptr<IQueue> m_reports;
    bool m_queueFailedOnce = false;  // from then on records are kept in memory
    bool m_diskIsFull = false;
    std::int64_t m_taken = 0;
    std::vector<std::string> m_faults;
};
