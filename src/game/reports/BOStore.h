#pragma once

#include "player/RecordQueue.h"

#include <memory>
#include <string>

// What is still to be sent, as it lies on the disk. All of it takes time: a worker does it, and nobody else asks meanwhile.
class BOStore {
public:
    static constexpr int m_batchSize = 20;
    static constexpr int mostRecords = 10'000;  // the newest

    explicit BOStore(Path file) : m_file(std::move(file)) {}

    void add(const std::vector<Bytes>& records);
    [[nodiscard]] int count();
    void close();  // the file is whole then, and is opened again when it is needed

    // The oldest ones, as one JSON array.
    struct Batch {
        std::vector<Bytes> records;
        std::int64_t first = 0;  // how many there were before
        Bytes body;
        std::string url = {};  // where it is to go
    };
    [[nodiscard]] Batch nextBatch();
    void remove(const Batch& batch, int answered);  // so many of its first ones have arrived

    // What went wrong since this was last asked.
    [[nodiscard]] std::vector<std::string> takeFaults() { return std::exchange(m_faults, {}); }

private:
    IQueue& queue();
    void take(int count);
    void damaged(const std::exception& error);
    template <class Work>
    void guard(Work work);

    Path m_file;
    std::unique_ptr<IQueue> m_reports;
    bool m_queueFailedOnce = false;  // from then on they are kept in memory
    bool m_diskIsFull = false;
    std::int64_t m_taken = 0;
    std::vector<std::string> m_faults;
};
