#pragma once

#include "popups/OwnedPopup.h"
#include "quests/ChapterEnd.h"
#include "quests/StoryProgress.h"
#include "time/Tweens.h"

class CinemaPlayer;
class MetaGame;
class QuestPopupCtrl;
enum class QuestCloseReason;

// The way through the story: from a press on an open quest to its scene, and on to the next.
//
// A step's stars are taken in the very save that notes it as done. So a player who is cut off in the middle
// of a scene still has his stars, and finds the quest where it was.
class QuestsManager : public Feature, public StoryProgress {
public:
    static constexpr int FIRST_CINEMA_QUEST_ID = 100000, FIRST_QUEST_OF_THE_GAME = 110010;
    static constexpr int LAST_QUEST_TO_AUTO_OPEN_QUEST_POPUP = 210010, MAP_TUTORIAL_QUEST = 610010;

    explicit QuestsManager(Heart& game);
    ~QuestsManager() override;
    void begin() override;

    Event<int> OnQuestEnded;           // the quest's id
    Event<int, int> OnQuestStepEnded;  // the quest and the step
    Event<int> OnSpendStars;
    Event<QuestPopupCtrl&> OnQuestPopup;  // the quest popup has opened; other features fill their pages
    // Whether the player has daily tasks. If so, the quest button opens their page after the story's end. Set
    // by the feature of the daily tasks.
    std::function<bool()> DailyTasksUnlocked;
    // For the statistics: a step is shown in the popup; a step begins, with the number of its dialogs; the
    // popup closes.
    Event<int, int> OnQuestStepShown;
    Event<int, int, int> OnQuestStepStarted;
    Event<QuestCloseReason, const std::array<std::int64_t, 3>&> OnQuestWindowClosed;

    // What the quest popup asks for
    void OpenQuest();
    void HideQuestPopup(QuestCloseReason reason = {});
    void playLevels();          // closes the popup and leads into a level
    void ClickOnQuest(int id);  // plays the quest's next step, or says where stars are to be had
    void ShowAreaOrDayCompletePopup();
    void CreateQuestGuidePopup();
    void OpenNextChapter();

    [[nodiscard]] int playedQuest() const { return m_selectedQuest; }  // the quest that was played last
    [[nodiscard]] bool IsNeedToPlayFirstCinema() const;
    void PauseActivePlayer() const;
    void ResumeActivePlayer() const;
    void KillPlayer();
    void letPlayerMoveCamera(bool may) const;

private:
    void serveScenes();
    void keepWhatScenesLeft();
    void onIslandShown();
    [[nodiscard]] bool CheckIfOpenQuestPopupIsNeeded() const;
    void inviteToQuests();
    void inviteSoon();
    [[nodiscard]] bool learnsOfQuests() const;
    [[nodiscard]] bool findsTheWayAlone() const;
    void pointAtQuestButton() const;
    void CreateQuestNotEnoughStarsPopup();
    void openGuide(std::string_view head, std::function<void()> close);
    void loadIslandAndStartQuest();
    void returnToStory(PlayerQuorbOutcome outcome);
    void startCinemaPlayer();
    void travelTo(int where, std::function<void()> then, const std::function<void()>& otherwise);
    void play(int id, int step, std::function<void()> then);
    void questStepCompleted(int id, int step);
    void firstCinemaCompleted();
    [[nodiscard]] MetaGame& island() const;

    int m_selectedQuest = 0;
    std::unique_ptr<QuestPopupCtrl> m_questPopup;
    TweenId m_invitation = noTween;  // a delayed call that opens the popup
    ChapterEnd m_chapterEnd;
    OwnedPopup m_guide, m_gold;
    Ref<CinemaPlayer> m_cinemaPlayer;
};
