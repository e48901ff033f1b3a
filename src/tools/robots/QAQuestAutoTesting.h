#pragma once

#include "ReportMail.h"
#include "RobotFinger.h"

class Heart;

// Plays the game through its quests without a person: every one to three seconds the robot looks at
// what is on the screen, and presses something there. It leaves levels to a QALevelAutoTesting
// beside it.
//
// The robot outlives the game's reloads. At the story's end, and when a quest's scene doesn't get
// on, it sends a report by mail.
class QAQuestAutoTesting : public Component {
public:
    static constexpr Seconds FailTime = 120;  // for a scene without a new word

    MailSettings mail;
    void seed(std::uint32_t chance) { m_chance = chance; }  // else it plays differently each time

    Event<const SceneObject&> OnPress;
    Event<int, int> OnStep;                   // a quest's step is over
    Event<const std::string&> OnStandsStill;  // with the report
    Event<const std::string&> OnEnd;          // with the report

    // What the robot has counted since it began.
    [[nodiscard]] int quests() const { return m_quests; }
    [[nodiscard]] int chapters() const { return m_chapters; }

protected:
    void start() override;
    void frame() override;

private:
    void begin(Heart& game);  // also after each reload
    void cycle(Heart& game);
    void StartQuest(int id, int step);
    void watchQuest(Heart& game);
    void checkEnd(Heart& game);
    void printLog(const std::string& text) const;
    [[nodiscard]] Path stepsFile() const;

    // What the robot may do, in this order. A cycle ends with the first decision that answers true.
    using Decision = bool (QAQuestAutoTesting::*)();
    static const Decision decisions[];
    bool stay();
    bool playArena();
    bool answerScreen();
    bool followMapLesson();
    bool openQuests();
    bool chooseQuest();
    bool chooseLook();
    bool writeName();

    void goBack();
    [[nodiscard]] SceneObject* shown(std::string_view popup) const;  // by its template's file name
    [[nodiscard]] std::string wordsOfDialogs() const;

    std::optional<RobotFinger> m_finger;
    std::optional<std::uint32_t> m_chance;
    Ref<Heart> m_game;
    Seconds m_time = 0, m_currentWaitLimit = 1;

    int m_activeQuestID = -1, m_activeQuestStep = 0;
    Seconds m_lastNews = 0;  // in the quest's scene
    std::string m_words;

    Ref<SceneObject> m_answered;  // the screen that was answered last
    int m_answers = 0;
    std::size_t m_changeSkinCounter = 0;
    int m_quests = 0, m_chapters = 0;
    bool m_emailSent = false;
};
