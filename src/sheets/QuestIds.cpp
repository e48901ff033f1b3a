#include "QuestIds.h"

#include <algorithm>
#include <iterator>

int QuestIDToArea(int id) { return id / 100000; }
int QuestIDToChapter(int id) { return id % 100000 / 10000; }

int QuestIDToIsland(int id) {
    struct Range {
        int last, island;
    };
    // Some later quests lead back to earlier islands.
    constexpr int visits[] = {1150220, 1150230, 1150240, 1150250};
    if (std::ranges::find(visits, id) != std::end(visits)) return 1;
    if (id == 1310010 || id == 1310020) return 4;
    constexpr Range ranges[] = {{599999, 1}, {899999, 2}, {1199999, 3}, {1299999, 4}, {1340009, 5},
        {1340220, 4}, {1450009, 5}, {1450200, 4}};
    for (const Range& range : ranges)
        if (id <= range.last) return range.island;
    return 5;
}
