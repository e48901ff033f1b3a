// What the back office hears at the end of an event in which clubs compete.

#include "game/reports/Reported.h"

#include "clubs/Clubs.h"
#include "events/GameEventsManager.h"
#include "player/Chest.h"
#include "player/ids/ClubIds.h"

namespace {

using enum WhiteboardPredefinedId;

// Checks what is reported when a player takes the prize of a club event. Each test fills the
// leaderboard of one event by hand, then calls end, which hands over a prize and picks the
// matching reports out of those that arrived. The boards list clubs and players in a chosen order,
// with ties, to show how ranks and rivals are worked out.
class ClubReportsTest : public Reported {
protected:
    // Takes the prize of an event. Returns what is reported of the event's end, and of the twenty coins in
    // the prize.
    std::pair<Json, Json> end(EventType event) {
        auto& events = *stage.game().feature<GameEventsManager>();
        Chest prize;
        prize.rewards[COINS] = 20;
        events.OnRewarded(events.getGameEvent(event), 1, prize);
        const Json finish = told(stage, {{"event_name", "PROGRESS_FINISH"}, {"category_id", "8"}});
        // The count of 20 matches the prize above and tells this movement of coins from others.
        return {finish, told(stage, {{"event_name", "PRODUCT_MOVEMENTS"}, {"product_count", 20}})};
    }

    GameStage stage{with()};
    Clubs::Clubs& clubs = *stage.game().feature<Clubs::Clubs>();
    // Read from clubs, which in turn comes from stage, so the three members must keep this order.
    const int me = clubs.MyId();
};

TEST_F(ClubReportsTest, EqualClubsShareARankAndRivalsComeInTheirOrder) {
    clubs.MyCVCLb.emplace();
    clubs.MyCVCLb->clubId = 2;
    clubs.MyCVCLb->clubs = {{.id = 4, .relics = {7}}, {.id = 3, .relics = {8}}, {.id = 2, .relics = {8}},
        {.id = 1, .relics = {9}}};
    clubs.MyCVCLb->players = {{.id = 1001, .relics = {3}}, {.id = me, .relics = {3}}, {.id = 1002}};
    const auto [finish, coins] = end(EventType::RELIC_HUNTER);
    // The own club 2 has 8 relics, as club 3 does. Only club 1 with 9 is ahead, so both share rank
    // 2.
    EXPECT_EQ(finish["event_attribute13_value"], 2);
    // Rivals are named from the most relics to the fewest, though the board lists them the other
    // way round. The own club is left out, so the fourth field stays empty.
    const std::pair<const char*, const char*> rivals[] = {{"event_attribute16_name", "1"},
        {"event_attribute17_name", "3"}, {"event_attribute18_name", "4"}, {"event_attribute19_name", ""}};
    for (const auto& [field, club] : rivals) EXPECT_EQ(finish.value(field, ""), club) << field;
    EXPECT_EQ(finish["player_competition_rank"], 1) << "with the other one who found three";
    EXPECT_GT(finish["player_score"], 0);
    EXPECT_EQ(coins["movement_source_type_name"], "Event");
}

TEST_F(ClubReportsTest, FlowersTellTheRivals) {
    clubs.MyFlowerCVCLb.emplace();
    clubs.MyFlowerCVCLb->clubId = 2;
    clubs.MyFlowerCVCLb->clubs = {
        {.id = 3, .flowerPoints = 4}, {.id = 2, .flowerPoints = 8}, {.id = 1, .flowerPoints = 9}};
    const Json finish = end(EventType::FLOWER).first;
    const Json rivals = {{"event_attribute16_name", "1"}, {"event_attribute16_value", 9},
        {"event_attribute17_name", "3"}, {"event_attribute17_value", 4}};
    EXPECT_TRUE(says(finish, rivals)) << finish;
}

TEST_F(ClubReportsTest, SeashellsTellAllClubsAndThePlaceInTheOwnOne) {
    stage.set(SEASHELLS, 5);
    // This board is given no clubId, so the own club is set in the prefs instead.
    stage.game().prefs.Set("CLUB_ID", 2);
    clubs.MySeashellCVCLb.emplace();
    clubs.MySeashellCVCLb->clubs = {{.id = 1, .seashells = 9}, {.id = 2, .seashells = 9}};
    clubs.MySeashellCVCLb->players = {{.id = 1001, .seashells = 6}, {.id = me, .seashells = 5}};
    const auto [finish, coins] = end(EventType::SEASHELL);
    EXPECT_EQ(finish["event_complex_map1"], Json({{"1", "9"}, {"2", "9"}}));
    EXPECT_EQ(finish["event_attribute13_value"], 2) << "the place in the list, also among equals";
    // The player's 5 seashells come after the 6 of player 1001.
    EXPECT_EQ(finish["rank_among_clan"], 2);
    EXPECT_EQ(finish["player_score"], 5);
    // Compares the first ten characters, so whatever follows the prefix is left open.
    EXPECT_EQ(std::string(coins["movement_source_id"]).substr(0, 10), "VesperSea_");
}

}  // namespace
