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
