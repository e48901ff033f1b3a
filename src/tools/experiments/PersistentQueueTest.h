#pragma once

#include "base/Random.h"
#include "player/RecordQueue.h"
#include "scene/ComponentType.h"
#include "time/Clock.h"

#include <memory>

// Treats a queue on disk worse than any player's phone does: adds, reads, sends and removes records by chance in every frame,
// closes and opens the file, and drops it as a crash would. Whatever comes back changed, or in another order, is logged as an
// error.
class PersistentQueueTest : public Component {
public:
    static constexpr std::string_view TEST_FILE = "PersistentQueueTest.log";

    Path folder;  // where the file lies; an earlier run's is read on
    LooseRandom random;
    [[nodiscard]] std::uint32_t lastWritten() const { return m_logIdx; }
    [[nodiscard]] int crashes() const { return m_crashes; }

protected:
    void start() override;
    void frame() override;

private:
    void open();
    void crash();
    void addMessages(int count);
    void validate(const std::vector<Bytes>& records);
    void processReports(int count);

    std::unique_ptr<PersistentQueue> m_reports;
    std::uint32_t m_logIdx = 0;  // of the record written last; they count from 1
    int m_sending = 0;           // records on their way
    Seconds m_sentAt = 0;
    int m_crashes = 0;
};
