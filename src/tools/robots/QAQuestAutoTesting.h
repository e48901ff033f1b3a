#pragma once

#include "ReportMail.h"
#include "RobotFinger.h"

class Heart;

// Plays the game through all its quests without a person. Every one to three seconds the robot looks at the
// screen and presses something. Levels are played by a QALevelAutoTesting beside it.
//
// The robot goes on when the game reloads. It sends a report by mail at the end of the story, and when a
// quest's scene hangs.
class QAQuestAutoTesting : public Component {
public:
    static constexpr Seconds FailTime = 120;  // a scene hangs if it doesn't go on for so long

    MailSettings mail;
    // Without a seed, the robot plays differently each time.
    void seed(std::uint32_t chance) { m_chance = chance; }

    Event<const SceneObject&> OnPress;
    Event<int, int> OnStep;                   // a step of a quest is over
    Event<const std::string&> OnStandsStill;  // a scene hangs; has the report
    Event<const std::string&> OnEnd;          // the story is over; has the report

    // Numbers since the robot's start.
    [[nodiscard]] int quests() const { return m_quests; }
    [[nodiscard]] int chapters() const { return m_chapters; }

protected:
    void start() override;
    void frame() override;

private:
    void begin(Heart& game);  // is called again after each reload of the game
    void cycle(Heart& game);
    void StartQuest(int id, int step);
    void watchQuest(Heart& game);
    void checkEnd(Heart& game);
    void printLog(const std::string& text) const;
    [[nodiscard]] Path stepsFile() const;

    // The robot's decisions, in the order in which they are tried. After one that returns true, the robot
    // tries no others in this turn.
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
    // Finds a popup by the file name of its template.
    [[nodiscard]] SceneObject* shown(std::string_view popup) const;
    [[nodiscard]] std::string wordsOfDialogs() const;

    std::optional<RobotFinger> m_finger;
    std::optional<std::uint32_t> m_chance;
    Ref<Heart> m_game;
    Seconds m_time = 0, m_currentWaitLimit = 1;

    int m_activeQuestID = -1, m_activeQuestStep = 0;
    Seconds m_lastNews = 0;  // the last time when the quest's scene went on
    std::string m_words;

    Ref<SceneObject> m_answered;  // the screen on which the robot has pressed last
    int m_answers = 0;
    std::size_t m_changeSkinCounter = 0;
    int m_quests = 0, m_chapters = 0;
    bool m_emailSent = false;
};
