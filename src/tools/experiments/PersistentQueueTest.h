#pragma once

#include "base/Random.h"
#include "player/RecordQueue.h"
#include "scene/ComponentType.h"
#include "time/Clock.h"

#include <memory>

// Tests a queue on disk harder than any phone would. In every frame it adds, reads, sends or removes random
// records, closes and opens the file, or simulates a crash. A record that comes back changed or in the wrong
// place is logged as an error.
class PersistentQueueTest : public Component {
public:
    static constexpr std::string_view TEST_FILE = "PersistentQueueTest.log";

    Path folder;  // the folder of the file; an existing file of an earlier run is used again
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
    std::uint32_t m_logIdx = 0;  // number of the record written last, from 1
    int m_sending = 0;           // records on their way
    Seconds m_sentAt = 0;
    int m_crashes = 0;
};
