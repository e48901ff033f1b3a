#include "sounds/Tune.h"

#include "data/Json.h"

#include <gmock/gmock.h>

namespace {

TEST(Tune, NotesShareTheTimeOfTheirBar) {
    const Tune tune = readTune("track lead 5\nA | c4 ( d4 e4 ) | . f4 |", "isle.tune");
    std::vector<std::pair<double, double>> times;
    for (const Note& note : tune.tracks[0].notes) times.emplace_back(note.begin, note.end);
    EXPECT_THAT(times, testing::ElementsAre(testing::Pair(0, 2), testing::Pair(2, 3), testing::Pair(3, 4),
                           testing::Pair(6, 8)));
}

TEST(Tune, MessagesNameTheLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"tempo fast", "sounds/isle.tune, line 1: 'fast' is no number"},
        {"loop\ntrack lead piano", "line 2: 'piano' is no number"},
        {"track lead 5\nA | c4 cx |", "line 2: 'cx' is no note"},
        {"track lead 5\nA | ( c4 d4 |", "line 2: a bracket is never closed"},
        {"then", "has no track"},
        {"order A B\ntrack lead 5\nA | c4 |", "sounds/isle.tune: no track plays the part 'B'"},
    };
    for (const auto& [text, problem] : cases)
        EXPECT_THAT([text = text] { readTune(text, "isle.tune"); },
            testing::ThrowsMessage<DataError>(testing::HasSubstr(problem)));
}

}  // namespace
