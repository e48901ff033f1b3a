#include "level/LevelDifficultyPrediction.h"

#include "GameStage.h"

#include "LevelMoments.h"
#include "LoopbackServer.h"
#include "design/Level.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

namespace {

using Difficulty = LevelDifficultyPrediction::Difficulty;
using enum WhiteboardPredefinedId;

std::string packed(std::initializer_list<std::pair<int, int>> levels) {
    ByteWriter out;
    for (const auto& [level, kind] : levels) out.u16(static_cast<std::uint16_t>(level << 2 | kind));
    return std::string(textOf(out.written()));
}

class LevelDifficultyPredictionTest : public testing::Test {
protected:
    void answer(LoopbackServer::Reply reply) { m_reply = std::move(reply); }
    Difficulty of(int level) {
        return stage.game().feature<LevelDifficultyPrediction>()->GetDifficultyForRegularLevel(level);
    }
    void refreshAfter(int hours) {
        stage.engine.clock.setUtc(stage.engine.clock.utcMilliseconds() + hours * 3'600'000LL);
        stage.game().feature<LevelDifficultyPrediction>()->RefreshDataFromServer();
        stage.driver.wait(0.2);
    }
    bool playsHard(int level, CoreGameType type = CoreGameType::Regular) {
        Level read;
        stage.game().levelMoments.read(read, PlayedLevel{.type = type, .id = level});
        return read.useHardChance;
    }

    std::string asked;
    int requests = 0;

private:
    LoopbackServer::Reply m_reply{.body = packed({{2, 0}, {3, 1}, {4, 2}, {4, 0}, {5, 3}})};
    LoopbackServer m_server{[this](const LoopbackServer::Request& request) {
        asked = request.path;
        for (const auto& [name, value] : request.headers) asked += "\n" + name + ": " + value;
        ++requests;
        return m_reply;
    }};

protected:
    GameStage stage{{.servers = {{"prediction", m_server.url("")}}, .keys = {{"prediction", "a.b.c"}}}};
};

TEST_F(LevelDifficultyPredictionTest, ALevelThatIsToBeHardPlaysWithItsHardChances) {
    stage.driver.wait(0.2);
    EXPECT_TRUE(asked.starts_with("/model-balancer?p=")) << asked;
    for (const char* header : {"player_id: ", "curr_lvl: 1", "model_id: level_difficulty",
             "response_type: Binary", "Authorization: Bearer a.b.c"})
        EXPECT_NE(asked.find(header), asked.npos) << header;

    const std::pair<int, Difficulty> expected[] = {{1, Difficulty::NoPrediction}, {2, Difficulty::Easy},
        {3, Difficulty::Normal}, {4, Difficulty::Hard}, {5, Difficulty::NoPrediction}};
    for (const auto& [level, difficulty] : expected) {
        EXPECT_EQ(of(level), difficulty) << level;
        EXPECT_EQ(playsHard(level), level == 4) << level;
    }
    EXPECT_FALSE(playsHard(4, CoreGameType::VesperCavern));
    EXPECT_EQ(readTextFile(stage.engine.writable / "BoPred.data"),
        packed({{2, 0}, {3, 1}, {4, 2}, {4, 0}, {5, 3}}));
    const std::string reported = readTextFile(stage.engine.writable / "crashes.log").value();
    EXPECT_NE(reported.find("Prediction data - levels: 2,3,4,4,5,"), reported.npos);
    EXPECT_EQ(reported.find("a.b.c"), reported.npos) << "the token is a secret";
    stage.driver.waitFor("the event", [&] {
        const std::string events = readTextFile(stage.engine.writable / "events.log").value_or("");
        return events.find(R"("event":"HardEmit","LevelNumber":4)") != events.npos;
    });
}

TEST_F(LevelDifficultyPredictionTest, OnlyAGoodAnswerReplacesWhatIsKnown) {
    stage.driver.wait(0.2);
    refreshAfter(11);
    EXPECT_EQ(requests, 1);
    answer({.status = 500, .body = packed({{4, 0}})});
    refreshAfter(2);
    EXPECT_EQ(requests, 2);
    EXPECT_EQ(of(4), Difficulty::Hard);
    answer({.body = std::string(121, 'x')});
    refreshAfter(0);
    EXPECT_EQ(requests, 3) << "the one that failed doesn't count";
    EXPECT_EQ(of(4), Difficulty::Hard);
    answer({.body = packed({{4, 1}}) + std::string(116, '\0') + packed({{9, 2}}).substr(0, 2)});
    refreshAfter(0);
    EXPECT_EQ(of(4), Difficulty::Normal);
    answer({.body = ""});
    refreshAfter(13);
    EXPECT_EQ(of(4), Difficulty::NoPrediction);
    EXPECT_EQ(readTextFile(stage.engine.writable / "BoPred.data"), "");
}

}  // namespace
