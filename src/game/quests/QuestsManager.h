#pragma once

#include "Feature.h"
#include "quests/ChapterEnd.h"
#include "quests/Quest.h"
#include "ui/OwnedPopup.h"

class CinemaPlayer;
class MetaGame;
class QuestPopupCtrl;

// The player's place in the story: which quests of the current chapter are open, at which step each of them is, and the way
// from a press on one to its scene and on.
//
// A step's stars are taken in the very save that notes it as done. So whoever is cut off in the middle of a scene finds his
// stars, and the quest where it was.
class QuestsManager : public Feature {
public:
    static constexpr int FIRST_CINEMA_QUEST_ID = 100000, FIRST_QUEST_OF_THE_GAME = 110010;
    static constexpr int LAST_QUEST_TO_AUTO_OPEN_QUEST_POPUP = 210010, MAP_TUTORIAL_QUEST = 610010;
    // A step beyond the last one: its end is still to be seen, or all is over.
    static constexpr int ALL_STEPS_FINISHED = 999, QUEST_FINISHED = 1000;

    explicit QuestsManager(Heart& game);
    ~QuestsManager() override;
    void begin() override;

    Event<int> OnQuestEnded;           // by its id
    Event<int, int> OnQuestStepEnded;  // and the step
    Event<int> OnSpendStars;

    // The current chapter
    [[nodiscard]] bool NoMoreQuests() const { return m_noMoreQuests; }
    [[nodiscard]] const Quest* GetQuestById(int id) const;
    [[nodiscard]] int GetCurrentStepOfQuest(int id) const;  // 0: closed
    [[nodiscard]] const std::vector<int>& openQuests() const {
        return m_openedQuests;
    }  // in the order of opening
    [[nodiscard]] bool IsQuestFinished(int id) const { return isBeyond(id, QUEST_FINISHED); }
    [[nodiscard]] bool IsQuestFinishedOrAllStepsCmpleted(int id) const {
        return isBeyond(id, ALL_STEPS_FINISHED);
    }
    [[nodiscard]] bool IsQuestStepFinished(int id, int step) const { return isBeyond(id, step + 1); }
    [[nodiscard]] bool IsQuestBlocked(int id, int aboutToEnd) const;
    [[nodiscard]] bool IsAreaOpened(int area) const;
    [[nodiscard]] bool
    IsAnythingToDo() const;  // an end to be seen, a present, or a step that the stars pay for
    [[nodiscard]] bool canPay(int id) const;
    struct StarsProgress {
        int done = 0, all = 0;
        int pending = 0;  // of those done, what the player hasn't seen yet
    };
    [[nodiscard]] StarsProgress GetStarsProgress() const;
    // A step has been played since the quests were last looked at.
    [[nodiscard]] bool CurrentStepEnded(int id) const {
        return id == m_justPlayed || GetCurrentStepOfQuest(id) == ALL_STEPS_FINISHED;
    }
    void ResetStepEnded() { m_justPlayed = 0; }
    [[nodiscard]] std::string chapterName() const;

    // What the quest popup asks for
    void OpenQuest();
    void HideQuestPopup();
    void playLevels();  // instead
    void ClickOnQuest(int id);  // pays for its step and plays it, or says where stars are to be had
    // An ended quest has been seen off: gives those that it opens.
    std::vector<int> HandleQuestEndAnimationFinished(int id);
    void ShowAreaOrDayCompletePopup();
    void CreateQuestGuidePopup();

    // A chapter's end pays, and opens the next one, in one save. True when that begins a new area.
    [[nodiscard]] Purse::Amounts chapterReward() const;
    bool takeReward();
    void OpenNextChapter();

    [[nodiscard]] bool IsNeedToPlayFirstCinema() const;
    void PauseActivePlayer() const;
    void ResumeActivePlayer() const;
    void KillPlayer();

private:
    [[nodiscard]] bool isBeyond(int id, int step) const;
    [[nodiscard]] int& stepOf(int id);
    [[nodiscard]] std::string getQuestsFileName(int area, int chapter) const;
    [[nodiscard]] bool IsDayExist(int area, int chapter) const;
    void goOnWhereThePlayerStood();
    void init(int area, int chapter);
    void loadQuestDataFromWhiteboard();
    void openQuest(int id, std::size_t place);
    void openFirstQuest();
    [[nodiscard]] std::vector<int> openedBy(int ended) const;

    void serveScenes();
    void onIslandShown();
    [[nodiscard]] bool CheckIfOpenQuestPopupIsNeeded() const;
    void inviteToQuests();
    void pointAtQuestButton() const;
    void CreateQuestNotEnoughStarsPopup();
    void openGuide(std::string_view head, std::function<void()> close);
    void loadIslandAndStartQuest();
    void startCinemaPlayer();
    void travelTo(int where, std::function<void()> then, const std::function<void()>& otherwise);
    void play(int id, int step, std::function<void()> then);
    void questStepCompleted(int id, int step);
    void firstCinemaCompleted();
    [[nodiscard]] MetaGame& island() const;

    Heart& m_game;
    Whiteboard& m_whiteboard;
    WhiteboardEntry m_area, m_chapter;
    std::vector<Quest> m_currentDayQuests;
    std::vector<int> m_questsCurrentSteps;  // of each of them
    std::vector<int> m_openedQuests;
    bool m_noMoreQuests = false;
    int m_selectedQuest = 0;
    int m_justPlayed = 0;
    std::unique_ptr<QuestPopupCtrl> m_questPopup;
    ChapterEnd m_chapterEnd;
    OwnedPopup m_guide, m_gold;
    Ref<CinemaPlayer> m_cinemaPlayer;
};
