#pragma once

#include "GameStage.h"

#include <cstdio>

// A player at level 120 who comes back each day of a week, with all that it brings: gifts, events that begin
// and end, tasks, the chat of his club. The server runs as a program of its own, so that this process holds
// the game's memory alone.
class Week {
public:
    explicit Week(const ScreenSettings& screen);

    void playDay();   // takes gifts, talks with his club, wins some levels, and moves on to the next day
    void comeHome();  // answers all popups that open by themselves, until he can play on

private:
    struct Server {
        Server();
        ~Server();
        Server(const Server&) = delete;
        Server& operator=(const Server&) = delete;
        void pushOn(Seconds time);
        [[nodiscard]] std::int64_t utcMilliseconds() const;

        TemporaryFolder folder;
        std::FILE* commands;
        Json settings;  // for games that are to use this server
        std::int64_t ahead = 0;
    };
    void takeServersTime();
    void talk();
    void winLevel();

    Server m_server;

public:
    GameStage stage;
};
