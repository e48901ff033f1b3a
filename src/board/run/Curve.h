#pragma once

// How many of a hundred first tries a casual player should win.
struct WonRange {
    int least, most;
    [[nodiscard]] bool has(int won) const { return won >= least && won <= most; }
    [[nodiscard]] int middle() const { return (least + most) / 2; }
};

// The levels' curve: how often a level should be won. The first levels are very easy. Then come waves of five
// levels. A wave begins with its easiest level, which may bring something new, and ends with a hard one. From
// level 40 on every second hard level is harder still.
WonRange wantedWins(int number, bool hard);

// How often levels of the arena should be won. Players meet these levels in any order, so all are equally
// hard: a player loses about every second duel.
constexpr WonRange arenaWins{44, 62};

// `triedAs` returns the number that decides which pieces are unlocked when a level is tried. Levels of the
// arena get numbers above those of the island, since players come there later. All levels of other types get
// `someLater`. `type` is a place in `levelGroups`.
constexpr int someLater = 26;  // also used for a level that has no place yet
constexpr int triedAs(int type, int number, int islandLevels) {
    constexpr int island = 0, arena = 1;
    if (type == island) return number;
    return type == arena ? islandLevels + number : someLater;
}
