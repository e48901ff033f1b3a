#pragma once

#include "Feature.h"
#include "quests/Quest.h"

// The player's place in the story: which quests of the current chapter are open, and at which step each of
// them is.
class StoryProgress {
public:
    // Step numbers of a quest without any steps left: the player has yet to see its end, or it is over.
    static constexpr int ALL_STEPS_FINISHED = 999, QUEST_FINISHED = 1000;

    explicit StoryProgress(Heart& game);

    [[nodiscard]] bool NoMoreQuests() const { return m_noMoreQuests; }
    [[nodiscard]] const Quest* GetQuestById(int id) const;
    [[nodiscard]] int GetCurrentStepOfQuest(int id) const;  // 0: the quest isn't open yet
    // The open quests, in the order in which they were opened.
    [[nodiscard]] const std::vector<int>& openQuests() const { return m_openedQuests; }
    [[nodiscard]] bool IsQuestFinished(int id) const { return isBeyond(id, QUEST_FINISHED); }
    [[nodiscard]] bool IsQuestFinishedOrAllStepsCmpleted(int id) const {
        return isBeyond(id, ALL_STEPS_FINISHED);
    }
    [[nodiscard]] bool IsQuestStepFinished(int id, int step) const { return isBeyond(id, step + 1); }
    [[nodiscard]] bool IsQuestBlocked(int id, int aboutToEnd) const;
    [[nodiscard]] bool IsAreaOpened(int area) const;
    // Whether there is something to do in the quest popup: a quest's end to be seen, a present to be taken,
    // or a step that the player has enough stars for.
    [[nodiscard]] bool IsAnythingToDo() const;
    [[nodiscard]] bool isChapterDone() const;  // all quests are done, and the chapter's present can be taken
    [[nodiscard]] bool canPay(int id) const;
    struct StarsProgress {
        int done = 0, all = 0;
        int pending = 0;  // the part of `done` that the player hasn't seen yet
    };
    [[nodiscard]] StarsProgress GetStarsProgress() const;
    // Whether a step of the quest has been played since the quests were last looked at.
    [[nodiscard]] bool CurrentStepEnded(int id) const {
        return id == m_justPlayed || GetCurrentStepOfQuest(id) == ALL_STEPS_FINISHED;
    }
    void ResetStepEnded() { m_justPlayed = 0; }
    [[nodiscard]] std::string chapterName() const;
    [[nodiscard]] int chaptersInArea() const;
    [[nodiscard]] std::string cameraAfterLastQuest() const;

    // To be called when the popup has ticked off an ended quest. Returns the quests that this opens.
    std::vector<int> HandleQuestEndAnimationFinished(int id);
    [[nodiscard]] Purse::Amounts chapterReward() const;  // the chapter's present
    // Gives the player the chapter's present and opens the next chapter, in a single save. Returns true if
    // that begins a new area.
    bool takeReward();
    Event<> OnEndQuests;  // the last reward of the story was taken

protected:
    ~StoryProgress() = default;
    void finishStep(const Quest& quest, int step);  // the caller has to save

    Heart& m_game;
    Whiteboard& m_whiteboard;

private:
    [[nodiscard]] bool isBeyond(int id, int step) const;
    [[nodiscard]] int& stepOf(int id);
    [[nodiscard]] std::string getQuestsFileName(int area, int chapter) const;
    [[nodiscard]] bool IsDayExist(int area, int chapter) const;
    [[nodiscard]] bool canBePlayed(int area) const;
    [[nodiscard]] QuestsConfig loadChapter(int area, int chapter) const;
    [[nodiscard]] std::vector<Quest> LoadDayQuest(int area, int chapter) const;
    void goOnWhereThePlayerStood();
    void init(int area, int chapter);
    void loadQuestDataFromWhiteboard();
    [[nodiscard]] int playedBeforeStart() const;
    void openQuest(int id, std::size_t place);
    void openFirstQuest();
    [[nodiscard]] std::vector<int> openedBy(int ended) const;

    WhiteboardEntry m_area, m_chapter;
    std::vector<Quest> m_currentDayQuests;
    std::vector<int> m_questsCurrentSteps;  // the step of each quest in `m_currentDayQuests`
    std::vector<int> m_openedQuests;
    bool m_noMoreQuests = false;
    int m_justPlayed = 0;
    // The quest played last, whether it is over or not. 0 when none of this chapter was played yet.
    int m_lastPlayed = 0;
};
