#pragma once

#include "Feature.h"
#include "content/BalanceData.h"
#include "lessons/BaseTutorial.h"

class Lesson;

// The lessons in levels: which ones a level has, and which the player has had. A lesson counts as had
// when its level is won; until then it comes again at each try. A new element's sentence is said once.
class LevelTutorials : public Feature {
public:
    explicit LevelTutorials(Heart& game);
    ~LevelTutorials() override;
    void begin() override;

    [[nodiscard]] bool IsQuorbLevelTutorialShown(std::string_view name) const;
    void remember(std::string_view name);
    void TutorialComplete(std::string_view name) { remember(name); }

    // The sentence at this place in the lesson's list of sentences; empty if there is none.
    [[nodiscard]] std::string textOf(std::string_view lesson, std::size_t place) const;

    // Whether any lesson except `butThis` keeps taps from the board now. Only one at a time may.
    [[nodiscard]] bool anyLeads(const Lesson* butThis = nullptr) const;

private:
    void loadTutorialsInfo();
    void startLevel();
    [[nodiscard]] const PieceTutorialData* findTutorialForCurrentLevel() const;
    void createRelevantTutorial(const PieceTutorialData& entry);
    void begin(std::unique_ptr<Lesson> lesson);
    void levelWon();
    void clearTutorials();

    Heart& m_game;
    std::vector<PieceTutorialData> m_piecesTutorialsData;
    std::vector<std::unique_ptr<Lesson>> m_currentTutorials;
};
