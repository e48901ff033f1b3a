#pragma once

#include "QuestIds.h"
#include "data/Record.h"

#include <string>
#include <vector>

// A quest mends something in one step or several; each costs stars and plays a scene.
struct Quest {
    int Area = 0, Day = 0, Id = 0;
    int BlockerId = 0, BlockerId2 = 0;  // quests of the same chapter that must be finished first; 0: none
    std::string Story;  // title; in a chapter's first quest, the news that an area or a chapter begins
    std::string Title;  // title of a chapter's first quest
    std::vector<int> Stars = std::vector<int>(5), Times = std::vector<int>(5);
    int RewardGold = 0;
    std::string RewardItem, PreviewImg;
    int Island = 0;
    std::string Camera;  // after the quest the island is shown near this person or thing; empty: Derov
    // Picture for a player who is on another island; empty: a picture of the quest's island.
    std::string PreviewAfar;
    bool NoSupperSkip = false;

    [[nodiscard]] const std::string& title() const { return Title.empty() ? Story : Title; }
    [[nodiscard]] int NumOfSteps() const;
    [[nodiscard]] int starsOf(int step) const;  // steps count from 1
    [[nodiscard]] bool opensChapter() const;    // whether no quest of its chapter comes before it
    [[nodiscard]] std::vector<int> blockers() const;

    RECORD(Quest, Area, Day, Id, BlockerId, BlockerId2, Story, Title, Stars, Times, RewardGold, RewardItem,
        PreviewImg, Island, Camera, PreviewAfar, NoSupperSkip)
};

// A chapter.
struct QuestsConfig {
    std::vector<Quest> Quests;
    std::string Name;  // empty: the chapter has the name of its area
    RECORD(QuestsConfig, Quests, Name)
};

// A thing that a scene leaves on the island besides the one that its quest mends, such as guests or a light
// far out.
struct LeftByScene {
    int Quest = 0, Step = 0;
    std::string Item;
    int State = 0;
    RECORD(LeftByScene, Quest, Step, Item, State)
};

// Where the story ends for now.
struct LastQuestData {
    int Area = 0, Chapter = 0;
    RECORD(LastQuestData, Area, Chapter)
};
