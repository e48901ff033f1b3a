#include "quests/Quest.h"

#include <algorithm>

int Quest::NumOfSteps() const { return static_cast<int>(std::ranges::find(Stars, -1) - Stars.begin()); }

int Quest::starsOf(int step) const {
    return step >= 1 && step <= NumOfSteps() ? Stars[static_cast<std::size_t>(step - 1)] : 0;
}

bool Quest::opensChapter() const {
    std::string words = Story;
    std::erase(words, ' ');
    return words == "Exploreanewarea" || Story == "Start a new chapter";
}

std::vector<int> Quest::blockers() const {
    std::vector<int> ids;
    for (const int id : {BlockerId, BlockerId2})
        if (id != 0) ids.push_back(id);
    return ids;
}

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
