// The people who fill the clubs: who they are, what they say, and when they do what.

#include "OwnFolders.h"
#include "data/Digest.h"
#include "departments/ClubWorld.h"

#include <algorithm>

using namespace Clubs;

namespace {

struct House {
    const char *name, *icon, *description;
    int members;
    bool privat = false;
};
constexpr House houses[] = {
    {"Coconut Crew", "BlueCoconut", "We play every evening and help each other out.", 24},
    {"Early Birds", "GoldenSun", "Levels before breakfast. Lives for everybody.", 18},
    {"Slow Turtles", "GreenTurtle", "No hurry at all. Everybody is welcome.", 31},
    {"The Lighthouse", "StripedTower", "Somebody is always awake here.", 42},
    {"Busy Bees", "BusyBee", "Please help at least once a day.", 27, true},
    {"Lemon Club", "YellowLemon", "Sour faces only when we lose.", 12},
    {"Soup of the Day", "HotSoup", "Recipes, levels and good company.", 9},
    {"Night Anchor", "WhiteAnchor", "For those who play when others sleep.", 35},
    {"Crab Walkers", "RedCrab", "Always sideways, never backwards.", 21},
    {"Paper Boats", "WhiteSail", "New here? So are we.", 5},
    {"Seal of Approval", "WhiteSeal", "We know each other well. Ask before you join.", 16, true},
    {"Palm Readers", "GreenPalm", "We saw you coming.", 49},
    {"Shell Seekers", "VioletShell", "Looking for friendly people who chat.", 14},
    {"Flower Power", "RedFlower", "Gardeners and other patient people.", 28},
};
constexpr const char* names[] = {"Mia", "Jonas", "Ana", "Luca", "Emma", "Tom", "Sofia", "Ben", "Lea", "Hugo",
    "Clara", "Max", "Nina", "Paul", "Ida", "Leo", "Rosa", "Finn", "Eva", "Oskar", "Lina", "Theo", "Marta",
    "Ivo", "Carla", "Nils", "Vera", "Jan", "Alma", "Rui", "Yuki", "Kenji", "Mei", "Olga", "Pavel", "Ewa",
    "Marek", "Chiara", "Diego", "Julie", "Noah", "Greta", "Sara", "Emil", "Aiko", "Bruno", "Zofia", "Milan",
    "Irena", "Felix"};
static_assert(std::size(names) >= ClubWorld::mostMembers);  // in a club each has a name of his own
constexpr const char* smallTalk[] = {"Finally got past that level with the ice.",
    "Who still has to mend the lighthouse?", "Thanks for the lives!",
    "I need a coffee and then one more level.", "Pip is my favourite.", "Two stars to go for the next quest.",
    "Is anybody else stuck?", "Back from work. Time to play.", "That was close. One move left!",
    "My daughter won that one for me.", "I always save the bombs too long.", "The beehives look so nice now.",
    "Does anybody know what Otto does all day?", "Three losses in a row. Lemonade break.",
    "I tapped the wrong tile again.", "A rocket and a bomb together: try it!",
    "My cat just played my last move.", "Which look did you choose for the hut?", "The fog is gone at last.",
    "I like how quiet the island is.", "Won with a single move. I am shaking!",
    "Missed my stop because of this game.", "Ten levels today, my record.",
    "Who feeds the seal while we are away?", "I could listen to that music for hours.",
    "Saving my coins for the boat.", "That level looked harder than it was.", "Wish me luck, last life!",
    "New phone, same old mistakes."};
constexpr const char* answers[] = {
    "Same here!", "Ha, true.", "Good luck!", "You can do it.", "Nice!", "I know that feeling."};
constexpr const char* greetings[] = {"Welcome!", "Hi there, nice to have you here.", "Hello and welcome!"};

constexpr int minute = 60, hour = 60 * minute;
constexpr int firstLevel = 50;  // clubs are open from here on

int lastLevel() {
    const std::string all = readTextFile(contentFolder() / "levels/LevelsDescriptor.txt").value();
    return static_cast<int>(std::ranges::count(all, '\n'));
}

}  // namespace

// Draws a random number from `begin` to `end` - 1. The numbers are the same in each run of the program.
int ClubWorld::draw(int begin, int end) {
    const std::string which = std::to_string(++state.draws);
    return begin + static_cast<int>(murmur3(bytesOf(which), 13) % static_cast<std::uint32_t>(end - begin));
}

int ClubWorld::somebody(const House& house, int but) {
    std::vector<int> people;
    for (const Player& one : *house.club.players)
        if (!isPlayer(one.id) && one.id != but) people.push_back(one.id);
    return people.empty() ? 0 : oneOf(people);
}

void ClubWorld::fill() {
    const int last = lastLevel();
    int id = firstOfPeople;
    for (const auto& [name, icon, description, members, privat] : houses) {
        Club club;
        club.name = name;
        club.icon = icon;
        club.description = description;
        club.privat = privat ? 1 : 0;
        int house = 0;
        std::vector<const char*> namesLeft(std::begin(names), std::end(names));
        for (int i = 0; i < members; ++i) {
            const auto own = namesLeft.begin() + draw(0, static_cast<int>(namesLeft.size()));
            Player one{.id = id++, .level = draw(firstLevel, last + 1), .name = *own, .league = draw(0, 7)};
            namesLeft.erase(own);
            one.activityTime = m_now / 1000 - draw(0, 3 * 24 * hour);
            for (int& helps : one.helps) helps = draw(0, 6);
            if (i == 0)
                house = found(club, one);
            else
                join(house, one, true);
        }
        Club& made = state.houses.at(house).club;
        for (Player& one : *made.players) {
            for (std::size_t day = 0; day < one.helps.size(); ++day) made.helps[day] += one.helps[day];
            if (one.role == Roles::Player && draw(0, 8) == 0)
                one.role = draw(0, 3) == 0 ? Roles::CoLeader : Roles::Elder;
        }
    }
    state.plans.clear();  // members from the start need no greeting
    for (auto& [number, house] : state.houses)
        plan(0, 5 * minute, somebody(house, 0), number, MsgType::Chat, talk(house));
}

// A line of small talk that nobody in the club has said lately.
std::string ClubWorld::talk(const House& house) {
    constexpr std::ptrdiff_t heard = 15;
    const auto& messages = house.chat.messages;
    const auto lately = messages.end() - std::min<std::ptrdiff_t>(heard, std::ssize(messages));
    std::string line = oneOf(smallTalk);
    while (std::any_of(lately, messages.end(), [&](const Message& one) { return one.msg == line; }))
        line = oneOf(smallTalk);
    return line;
}

void ClubWorld::plan(
    int minSeconds, int maxSeconds, int who, int club, MsgType type, const std::string& msg) {
    if (who != 0)
        state.plans.push_back(
            {m_now + draw(minSeconds, maxSeconds) * std::int64_t{1000}, who, club, type, msg});
}

// Plans how others in the club respond to what somebody has done.
void ClubWorld::react(House& house, int who, MsgType type) {
    const int club = house.club.id;
    const bool byPlayer = isPlayer(who);
    if (type == MsgType::AskLife || type == MsgType::AskLantern) {
        const MsgType gift = type == MsgType::AskLife ? MsgType::SentLife : MsgType::SentLantern;
        // A player soon gets help. The made-up people wait longer, so that players can help them.
        for (int i = 0; i < mostGifts; ++i)
            plan(byPlayer ? 15 + i * minute : 10 * minute, byPlayer ? (i + 2) * minute : 3 * hour,
                somebody(house, who), club, gift, std::to_string(who));
    } else if (type == MsgType::Joined && byPlayer) {
        plan(5, minute, somebody(house, who), club, MsgType::Chat, oneOf(greetings));
    } else if (type == MsgType::Chat && byPlayer && draw(0, 3) > 0) {
        plan(8, minute, somebody(house, who), club, MsgType::Chat, oneOf(answers));
    } else if (type == MsgType::JoinRequest) {
        const auto leader = std::ranges::find(*house.club.players, Roles::Leader, &Player::role);
        if (leader != house.club.players->end() && !isPlayer(leader->id))
            plan(20, 2 * minute, leader->id, club, MsgType::JoinRequest, std::to_string(who));
    }
}

void ClubWorld::invite(int person, int club) {
    plan(20, 2 * minute, person, club, MsgType::InviteToClubAccepted);
}

// Lets somebody send a friend a life or a lantern soon, after the friend has asked for one or sent one.
void ClubWorld::answerFriend(int person, int player, MsgType type) {
    const bool lantern = type == MsgType::FriendsAskLantern || type == MsgType::SentLantern;
    plan(20, 5 * minute, person, 0, lantern ? MsgType::SentLantern : MsgType::SentLife,
        std::to_string(player));
}

// One of the made-up people whom the player doesn't know yet.
int ClubWorld::stranger(const std::function<bool(int)>& isKnown) {
    while (true) {
        const auto house = std::next(state.houses.begin(), draw(0, static_cast<int>(state.houses.size())));
        const int who = somebody(house->second, 0);
        if (who != 0 && !isKnown(who)) return who;
    }
}

void ClubWorld::carryOut(const Plan& due) {
    if (due.club == 0) return tell(std::atoi(due.msg.c_str()), due.who, due.type);
    if (due.type == MsgType::InviteToClubAccepted) {
        if (const Player* guest = member(due.who)) join(due.club, Player(*guest), true);
        return;
    }
    const auto found = state.houses.find(due.club);
    if (found == state.houses.end() || houseOf(due.who) != &found->second) return;
    member(due.who)->activityTime = due.time / 1000;
    if (due.type == MsgType::JoinRequest) {
        answerAsk(due.who, std::atoi(due.msg.c_str()), true);
        return;
    }
    say(due.who, due.type, due.msg);
    // Each line of small talk leads to another one, and now and then to somebody who needs lives.
    if (due.type != MsgType::Chat || std::ranges::find(smallTalk, due.msg) == std::end(smallTalk)) return;
    House& house = found->second;
    plan(4 * minute, 40 * minute, somebody(house, due.who), due.club, MsgType::Chat, talk(house));
    if (draw(0, 4) == 0) plan(minute, hour, somebody(house, 0), due.club, MsgType::AskLife);
}

// Mends the times after a clock that was ahead has been set back: all that was done and planned moves back by
// as much.
void ClubWorld::turnBack(std::int64_t now) {
    const std::int64_t ahead = state.latest - now;
    const auto turn = [ahead](std::vector<Message>& messages) {
        for (Message& one : messages) one.time -= ahead;
    };
    state.latest = now;
    for (Plan& one : state.plans) one.time -= ahead;
    for (auto& [id, house] : state.houses) {
        turn(house.chat.messages);
        ++house.chat.version;
        for (Player& one : *house.club.players) one.activityTime -= ahead / 1000;
        changed(house);
    }
    for (auto& [id, one] : state.players) {
        turn(one.messages);
        changed(one);
    }
}

void ClubWorld::goOn(std::int64_t now) {
    // If the latest message is more than a minute ahead of the clock, the clock has been set back. A lively
    // talk gets ahead of it, too, since no two messages have the same time, but by less than a minute.
    if (state.latest > now + minute * std::int64_t{1000}) turnBack(now);
    // After a long pause the clubs go on from two days ago: nobody reads more than that.
    constexpr std::int64_t longest = 2 * 24 * hour * std::int64_t{1000};
    m_now = std::max(now - longest, state.latest);
    if (state.houses.empty()) fill();
    while (true) {
        const auto next = std::ranges::min_element(state.plans, {}, &Plan::time);
        if (next == state.plans.end() || next->time > now) break;
        const Plan due = *next;
        state.plans.erase(next);
        m_now = std::max(m_now, due.time);
        carryOut(due);
    }
    m_now = std::max(now, state.latest);
}
