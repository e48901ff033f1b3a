#pragma once

#include "GameServer.h"
#include "GameStage.h"

#include <set>

// Plays a game as a script says: a step in each line, and a picture wherever the player looks.
//
//     press ButtonI          a button, as soon as a finger reaches it
//     write Bg crab          a text into the field Bg
//     back                   the phone's key
//     home                   the same key, until he sees all of the island
//     drag 900 400 300 400   from one point of the picture to another
//     look its badge         a picture, and a line for each text that is hard to read
//     wait 3                 so many seconds
//     set LANTERNS 2         one of the player's values
//     give COINS 98765       more of something; of what lasts for a time so many minutes
//     boosters               he knows all of them
//     open VesperCavern/VesperCavernLives     a popup that something else leads to
//     keyboard               from now on one comes up wherever something is written
//     travel 2               to another island
//     area 11                all of the story before this area is done; the first step of a way with quests
//     go 2.25 -14.35         to a place on the island
//
//     win                    the level, with all the moves that it takes
//     turns 3                so many taps of it
//     lose                   it with the next tap
//
//     run arena 48           an event for so many hours: booster, rainbow, arena, chest, relics,
//                            flowers or seashells
//     run arena 48 5         the same, beginning in five hours
//     score BOOSTER 200      points of an event
//     year                   events run by turns, as on the real server
//     at 1798524000          the player comes at that second since 1970
//     push 60                so many hours later
//
//     join 2                 the second club
//     leave                  the player has no club any more
//     kicked                 he is sent away from his club
//     names                  all people and clubs get the longest names that one can type; after `join`
//     friends AskLife        five friends ask for a life; others: SentLife, FriendsAskLantern,
//                            SentLantern
class Walk {
public:
    // Languages are numbered as in SupportedLanguage.json.
    Walk(GameServer& server, GameStage& stage, int language);
    void steps(std::string_view lines);
    [[nodiscard]] bool allWasReadable() const { return m_told.empty(); }

    static ScreenSettings screenOf(const char* size);  // for example "2400x1080"; null: a smaller screen

private:
    struct Step;
    static const Step known[];

    void step(const std::string& line);
    void press(const std::string& button);
    void write(const std::string& fieldAndText);
    void drag(const std::string& way);
    void look(const std::string& name);
    void set(const std::string& keyAndValue);
    void give(const std::string& goodAndAmount);
    void go(const std::string& place);
    void home(const std::string&);
    void area(const std::string& number);
    void turns(const std::string& number);
    void win(const std::string&);
    void lose(const std::string&);
    void run(const std::string& event);
    void score(const std::string& points);
    void pushOn(Seconds time);
    void join(const std::string& club);
    void kicked(const std::string&);
    void friends(const std::string& message);
    void longNames(const std::string&);

    GameServer& m_server;
    GameStage& m_stage;
    std::set<std::string> m_told;
};
