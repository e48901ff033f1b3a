#pragma once

// How many of a hundred first tries a casual player should win.
struct WonRange {
    int least, most;
    [[nodiscard]] bool has(int won) const { return won >= least && won <= most; }
    [[nodiscard]] int middle() const { return (least + most) / 2; }
};

// The levels' curve: the first ten are kind, then come waves of five. A wave begins with an easy
// level, which may bring something new, and is flat up to its hard one. From level 40 on every
// second of the hard levels is harder still.
WonRange wantedWins(int number, bool hard);

// Players come to the arena once they have won all levels of the island, and meet its levels in any
// order. So all are equally hard: one loses about every second duel.
constexpr WonRange arenaWins{44, 62};

// `triedAs` gives the number that decides which pieces are unlocked when a level is tried. Players come to
// the arena after all levels of the island, so its levels get higher numbers. They come to the cavern
// earlier. `type` is a place in `levelGroups`.
constexpr int someLater = 26;  // also used for a level that has no place yet
constexpr int triedAs(int type, int number, int islandLevels) {
    constexpr int island = 0, arena = 1;
    if (type == island) return number;
    return type == arena ? islandLevels + number : someLater;
}
