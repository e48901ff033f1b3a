#pragma once

#include "data/Bytes.h"
#include "files/Files.h"

#include <deque>
#include <fstream>
#include <vector>

// Records in the order in which they came; what they hold is their owner's affair.
class IQueue {
public:
    virtual ~IQueue() = default;
    virtual void Enqueue(Bytes record) = 0;
    virtual void Dequeue(int count) = 0;  // removes up to `count` from the front
    // Returns the first `count` records, or all if there are fewer.
    [[nodiscard]] virtual std::vector<Bytes> Peek(int count) = 0;
    [[nodiscard]] virtual int Count() const = 0;
    virtual void PersistOnDisk() = 0;
    virtual void Clear() = 0;
};

class InMemoryQueue : public IQueue {
public:
    void Enqueue(Bytes record) override { m_queue.push_back(std::move(record)); }
    void Dequeue(int count) override;
    [[nodiscard]] std::vector<Bytes> Peek(int count) override;
    [[nodiscard]] int Count() const override { return static_cast<int>(m_queue.size()); }
    void PersistOnDisk() override {}
    void Clear() override { m_queue.clear(); }

private:
    std::deque<Bytes> m_queue;
};

// A queue that survives restarts. New records are appended to its file, and after them a trailer. It says how
// many records are still in the queue, and where the first of them begins. Records that came after the last
// trailer are lost with the program. A write that is cut off costs only what it was to add. A damaged file
// costs its records, and the queue then begins anew.
class PersistentQueue : public IQueue {
public:
    explicit PersistentQueue(Path path);  // throws std::runtime_error when the file can't be used
    ~PersistentQueue() override;

    void Enqueue(Bytes record) override;
    void Dequeue(int count) override;
    // Throws DataError when the file was changed from outside.
    [[nodiscard]] std::vector<Bytes> Peek(int count) override;
    [[nodiscard]] int Count() const override { return m_count; }
    void PersistOnDisk() override;  // throws std::runtime_error when the disk is full; nothing is lost then
    void Clear() override;

private:
    struct BytesOffset {
        Bytes bytes;
        std::int64_t offset;  // the place in the file just behind the record
    };
    void open(bool empty);
    void readState();
    bool takeState(std::int64_t place);  // false when no trailer lies there
    std::int64_t lastStateWithin(std::int64_t length);
    void dropWhatWasTaken();
    void readAhead(int count);
    Bytes readFrom(std::int64_t place, std::size_t size);

    Path m_path;
    std::fstream m_file;
    std::deque<BytesOffset> m_head;  // read back and not yet taken
    std::deque<Bytes> m_tail;        // not yet written
    std::int64_t m_offset = 0, m_readAt = 0;
    int m_count = 0;
    bool m_changed = false;
};
