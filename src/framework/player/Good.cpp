/*
 * Holds one constant table with a row for each good, and the ways to look into it. Checks at
 * compile time stop the build if two rows share a text that has to be unique. At run time `goodOf`
 * finds a single row by its whiteboard key or product number, and `goodsInOrder` sorts pointers to
 * all rows by one of their places. Everything handed out refers to the table itself or to a
 * constant default row, so it stays valid as long as the program runs and nobody has to free it.
 */
#include "player/Good.h"

#include "player/ids/BoosterIds.h"
#include "player/ids/LeagueIds.h"
#include "player/ids/ShopIds.h"

#include <algorithm>

using enum WhiteboardPredefinedId;

namespace {

using enum Good::Reads;

// A cell that is left out keeps its default from `Good`: no text, `pieces`, a factor of 1, the
// last place. `INFINITIVE_LIVES` has 60 minutes, so an amount of 2 in the balance means 120
// minutes; the boosters for a time keep the factor 1, as their columns count minutes already. A
// row without a picture is no prize, which holds for the goods that are used at once. The order of
// the rows matters too: it decides between goods with equal places in `goodsInOrder`.
constexpr Good goods[] = {
    {.id = PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT,
        .product = "4",
        .tally = "TwoSmallBombs",
        .picture = "2BombsWin",
        .line = "bomb",
        .flying = "Bombs",
        .column = "PrePlay boost A (Double Bombs inside)",
        .chapter = "a",
        .pack = {"double_bomb", 7, "Two bombs"},
        .places = {.shown = 2, .paid = 5, .told = 3}},
    {.id = PREGAME_BOOSTER_CHARGED_CHIBI_COUNT,
        .product = "5",
        .tally = "Chibi",
        .picture = "ChibyWin",
        .line = "chibi",
        .flying = "Chibi",
        .column = "PrePlay boost B (Rainbow Pearl inside)",
        .chapter = "b",
        .pack = {"chibi", 8, "Pearls"},
        .places = {.shown = 3, .paid = 3, .told = 4}},
    {.id = PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT,
        .product = "6",
        .tally = "ChibiRocket3",
        .picture = "ChibyMegaRocketWin",
        .line = "triplerocketChibi",
        .flying = "RocketChibi",
        .column = "PrePlay boost C (Rainbow Pearl + Mega Rocket inside)",
        .chapter = "c",
        .pack = {"mega_rocket_and_chibi", 9, "Pearls + mega rocket"},
        .places = {.shown = 1, .paid = 4, .told = 2}},
    {.id = PICKAXE_COUNT,
        .product = "7",
        .tally = "Pickaxe",
        .picture = "ShovalWin",
        .line = "pickAxe",
        .flying = "Pickaxe",
        .column = "Remove tile Boost (Pickaxe inside)",
        .chapter = "d",
        .pack = {"pick", 10, "Pickaxes"},
        .places = {.shown = 4, .paid = 2, .told = 5}},

    // Boosters for a time. Their amount is a number of minutes, in which each level has one for free.
    {.id = INFINITE_BOOSTER_SINGLE_ROCKET,
        .product = "46",
        .tally = "Rocket",
        .picture = "InfinitySingleRoket",
        .line = "InfinitySingleRoket",
        .flying = "InfinitySingleRoket",
        .reads = time,
        .column = "Infinite Single Rocket (min)",
        .pack = {"infinite_single_rocket", 11, "Rocket (min)"},
        .places = {.shown = 12, .paid = 8, .told = 9}},
    {.id = INFINITE_BOOSTER_BOMB,
        .product = "47",
        .tally = "SmallBomb",
        .picture = "InfinitySingleBomb",
        .line = "InfinitySingleBomb",
        .flying = "InfinitySingleBomb",
        .reads = time,
        .column = "Infinite Single Bomb (min)",
        .pack = {"infinite_single_bomb", 12, "Bomb (min)"},
        .places = {.shown = 11, .paid = 7, .told = 7}},
    {.id = INFINITE_BOOSTER_TWO_SMALL_BOMBS,
        .product = "48",
        .tally = "TwoSmallBombs",
        .picture = "InfinityDoubleBomb",
        .line = "InfinityDoubleBomb",
        .flying = "InfinityDoubleBomb",
        .reads = time,
        .column = "Infinite Double Bomb (min)",
        .pack = {"infinite_double_bomb", 13, "Two bombs (min)"},
        .places = {.shown = 7, .paid = 9, .told = 8}},
    {.id = INFINITE_BOOSTER_CHARGED_CHIBI,
        .product = "49",
        .tally = "Chibi",
        .picture = "InfinityRainbowPearl",
        .line = "InfinityRainbowPearl",
        .flying = "InfinityRainbowPearl",
        .reads = time,
        .column = "Infinite Rainbow Pearl (min)",
        .pack = {"infinite_rainbow_pearl", 14, "Pearl (min)"},
        .places = {.shown = 10, .paid = 12, .told = 12}},
    {.id = INFINITE_BOOSTER_TRIPLE_ROCKET,
        .product = "50",
        .tally = "Rocket3",
        .picture = "InfinityLargeRocket",
        .line = "InfinityLargeRocket",
        .flying = "InfinityLargeRocket",
        .reads = time,
        .column = "Infinite Large Rocket (min)",
        .pack = {"infinite_large_rocket", 15, "Mega rocket (min)"},
        .places = {.shown = 8, .paid = 10, .told = 10}},
    {.id = INFINITE_BOOSTER_CHIBI_WITH_ROCKET,
        .product = "51",
        .tally = "ChibiRocket3",
        .picture = "InfinityRainbowLargeRocket",
        .line = "InfinityRainbowLargeRocket",
        .flying = "InfinityRainbowLargeRocket",
        .reads = time,
        .column = "Infinite Large rocket + Rainbow pearl (min)",
        .pack = {"infinite_large_rocket_rainbow", 16, "Mega rocket + pearl (min)"},
        .places = {.shown = 9, .paid = 11, .told = 11}},

    {.id = LEGENDARY_SHOVEL,
        .product = "53",
        .tally = "LegendaryShovel",
        .picture = "LegendaryShovel",
        .places = {.shown = 5}},
    {.id = COINS,
        .product = "1",
        .picture = "Coin",
        .line = "Gold",
        .flying = "Coins",
        .reads = number,
        .column = "Gold inside",
        .pack = {"gold"},
        .places = {.paid = 1, .told = 1}},
    {.id = INFINITIVE_LIVES,
        .product = "104",
        .picture = "HartWin",
        .line = "InfinityLife",
        .flying = "Lives",
        .reads = time,
        .column = "Infinite lives (H)",
        .pack = {"lives", 17, "Lives (H)"},
        .minutes = 60,
        .places = {.shown = 6, .paid = 6, .told = 6}},

    // Goods that are used at once: nobody keeps them.
    {.id = DAILY_BONUS_LIVES_REWARD, .product = "3"},
    {.id = IMMIDIATE_MOVES_COUNT, .reads = extra},
    {.id = IMMIDIATE_SINGLE_BOMB, .product = "8"},
    {.id = IMMIDIATE_SINGLE_ROCKET, .product = "9"},
    {.id = IMMIDIATE_BOOSTER_CHARGED_CHIBI_COUNT, .product = "12"},
};

// Whether no two goods have the same text in this cell. They would if a row was copied and not changed.
constexpr bool eachHasItsOwn(std::string_view Good::*cell) {
    // Each text finds itself once, so a count above 1 means a second row has it. Empty cells are
    // skipped, because several rows may lack the same text: the goods that are used at once have
    // no column, for example.
    for (const Good& good : goods)
        if (!(good.*cell).empty() && std::ranges::count(goods, good.*cell, cell) > 1) return false;
    return true;
}
// `goodOf` returns the first row with a product number, so a second row with the same one could
// never be found. `tally` can't be checked this way: a booster and its variant for a time share
// it, as both rows with "Chibi" do.
static_assert(eachHasItsOwn(&Good::product), "two goods have the same number at the back office");
static_assert(eachHasItsOwn(&Good::column), "two goods have the same column in the balance");
static_assert(eachHasItsOwn(&Good::chapter), "two goods have the same number in chapters");

template <class Value>
const Good& find(Value Good::*member, const Value& value) {
    // Stands in for a good that has no row, so callers get a reference in any case. Its `id` is
    // `NONE`, which no row of the table uses, and its texts are empty. It is static because the
    // reference outlives the call.
    static constexpr Good nothing;
    const auto* found = std::ranges::find(goods, value, member);
    return found == std::end(goods) ? nothing : *found;
}

}  // namespace

std::span<const Good> allGoods() { return goods; }

// The caller picks the list by a member pointer: `&Good::Places::paid` puts coins first, then
// pickaxes, then `PREGAME_BOOSTER_CHARGED_CHIBI_COUNT`. No good is left out, so those without a
// place in that list follow at the end, and a caller who doesn't want them has to skip them.
std::vector<const Good*> goodsInOrder(int Good::Places::*place) {
    std::vector<const Good*> all;
    for (const Good& good : goods) all.push_back(&good);
    // The sort must be stable: goods without a place all have the value `last`, and only the order
    // of the table keeps them apart. By `paid`, `LEGENDARY_SHOVEL` comes before
    // `DAILY_BONUS_LIVES_REWARD` for that reason.
    std::ranges::stable_sort(all, {}, [place](const Good* good) { return good->places.*place; });
    return all;
}

const Good& goodOf(WhiteboardPredefinedId id) { return find(&Good::id, id); }
// Compares the number as text: "104" finds `INFINITIVE_LIVES`, but "0104" would give the default
// row.
const Good& goodOf(std::string_view product) { return find(&Good::product, product); }
