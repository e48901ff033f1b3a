// The game server of ./play --server keeps the players' progress. Any program on this machine can speak to
// it, so it must survive nonsense.

#include "GameServer.h"
#include "TemporaryFolder.h"
#include "web/Web.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

class GameServerTest : public testing::Test {
protected:
    // Uploads a player's state, and returns the status of the answer.
    int upload(
        const GameServer& server, int player, const std::string& state, std::vector<WebHeader> headers = {}) {
        const std::string batch = fmt::format(
            R"({{"cookies": {{"playerId": "{}"}}, "requests": [{{"$type": "Protocol.RequestSetGameData", "data": {}}}]}})",
            player, state);
        const auto call =
            web.send({server.url(), Bytes(bytesOf(batch).begin(), bytesOf(batch).end()), std::move(headers)});
        web.update();
        return call->status();
    }
    static std::string nested(std::size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); }

    const TemporaryFolder folder;
    const Clock clock{Clock::Drive::byHand};
    Web web{clock, {.waitByHand = 60}};
};

TEST_F(GameServerTest, HearsGamesAndNoPagesOfABrowser) {
    const GameServer server;
    EXPECT_EQ(upload(server, 7, "1"), 200);
    for (const char* page : {"https://example.org", "null"})
        EXPECT_EQ(upload(server, 7, "2", {{"Origin", page}, {"Content-Type", "text/plain"}}), 403) << page;
    EXPECT_EQ(server.player(7).data, 1);
}

TEST_F(GameServerTest, WhatItTakesItCanReadAtItsNextStart) {
    std::size_t taken = 0;
    {
        const GameServer server({.folder = folder.path()});
        EXPECT_EQ(upload(server, 7, "1"), 200);
        EXPECT_EQ(upload(server, 8, nested(200'000)), 400);
        for (std::size_t depth = 80; depth < 110; ++depth) taken += upload(server, 8, nested(depth)) == 200;
        EXPECT_GT(taken, 0u);
        EXPECT_LT(taken, 30u);
    }
    const GameServer again({.folder = folder.path()});
    EXPECT_EQ(again.player(7).data, 1);
    EXPECT_EQ(again.player(8).data.dump(), nested(79 + taken));
}

}  // namespace
