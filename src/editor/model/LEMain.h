#pragma once

#include "base/Event.h"
#include "model/Editor.h"
#include "model/LevelStore.h"
#include "model/Numbers.h"
#include "model/Simulation.h"

// What somebody does at the desk, without the screen: the level that is open, its history, what is
// saved, and whether it is just being played. Whatever shows it asks again after each OnChange.
//
// Each step of the history is the whole level as text. A step is recorded only when something
// really has changed, so that "not saved" means just that.
class LEMain : public Tracked {
public:
    LEMain(LevelStore& store, std::vector<PowerUp> defaultPowerUps);

    Event<> OnChange;              // of anything that is to be seen
    Event<bool> OnTogglePlayMode;  // true: back to the level as it is drawn

    // ---- The level ------------------------------------------------------------------------------
    Quorb::Editor& GetEditor() { return m_editor; }
    // The numbers beside the board. Whoever changes them, or the board, calls saveNeeded(), which
    // records a step.
    GoalsProperty goals;
    ChanceCollection chances;
    PowerUpsProp powerUps;
    void saveNeeded();
    [[nodiscard]] Level newLevel() const { return Level::New(m_defaultPowerUpData); }
    [[nodiscard]] bool editable() const { return isOpen() && !m_lookOnly && !m_playMode; }

    [[nodiscard]] bool isOpen() const { return !m_currentFileName.empty(); }
    [[nodiscard]] const std::string& GetCurrentLevelString() const { return m_currentFileName; }
    [[nodiscard]] const std::string& title() const { return m_title; }
    void setTitle(std::string title);
    [[nodiscard]] int variation() const { return m_currentAbc; }
    // Published or approved levels are only looked at.
    void SetEditable(bool editable);
    [[nodiscard]] bool lookOnly() const { return m_lookOnly; }
    // The time at which somebody else has saved the open level after it was last read or saved here;
    // empty if nobody has. Whoever saves last wins.
    [[nodiscard]] std::string savedElsewhereAt() const;
    // Goes on with what somebody else has saved, if nothing is unsaved here and the level isn't
    // being played. Undo leads back to one's own.
    void follow();
    // The time at which the version that `follow` took over was saved; empty after the next save here.
    [[nodiscard]] const std::string& followedAt() const { return m_followedAt; }
    // Saves what belongs to the open level beside its board, so that its new date isn't taken for
    // somebody else's save.
    bool saveBeside(const std::function<bool()>& save);

    // ---- Opening and saving ---------------------------------------------------------------------
    struct Chosen {
        std::string file;
        int variation = 0;
        std::string title;  // as people call the level
        bool lookOnly = false;
    };
    void LoadLevelFromFile(const Chosen& level);  // asks first when something isn't saved
    void UnselectCurrentLevel();                  // drops what isn't saved: ask `leave` first
    bool saveLevel();
    [[nodiscard]] int unsavedSteps() const;                                 // 0: all is saved
    [[nodiscard]] bool isStored() const { return m_isStored; }              // this level has ever been saved
    [[nodiscard]] const std::string& trouble() const { return m_trouble; }  // what went wrong last
    void storeAnswers();  // the store has answered again: trouble for want of an answer is over

    // Runs `then` at once, or after the question about what isn't saved has been answered.
    void leave(std::string_view next, std::function<void()> then);
    [[nodiscard]] bool asks() const { return m_then != nullptr; }
    [[nodiscard]] const std::string& asksBefore() const { return m_next; }
    void saveDialogYes();     // stays open, with the trouble, when the level can't be saved
    void saveDialogNo();      // drops what isn't saved
    void saveDialogCancel();  // all stays as it was

    // ---- Commands -------------------------------------------------------------------------------
    void TryUndo();
    void TryRedo();
    void TryCopy();
    void TryPaste();
    void TryReset();  // to a new level's board
    void TryClean();  // of everything on the cells, goals and chances
    [[nodiscard]] int undoSteps() const { return std::max(m_undoIdx, 0); }
    [[nodiscard]] int redoSteps() const { return static_cast<int>(m_undoStack.size()) - 1 - m_undoIdx; }
    [[nodiscard]] bool canPaste() const { return !m_savedJson.empty(); }

    void playQuorb();
    [[nodiscard]] bool playMode() const { return m_playMode; }
    [[nodiscard]] const Level& levelToPlay();

    // Lets the level as it is now play by itself, until it is left; false when none is open.
    bool StartCurrentLevelSimulation(int levelNumber, int games);
    bool StopCurrentLevelSimulation();  // false when none is running; what it has found stays
    [[nodiscard]] const Simulation* simulation() const { return m_simulation.get(); }
    [[nodiscard]] bool changedSinceSimulation() const;

private:
    void open(const Chosen& level);
    void init(Level level);
    void begin(Level level);
    void applyPanels();
    void pushUndo(std::string json);
    void show(int step);
    [[nodiscard]] std::string written();

    LevelStore& m_store;
    std::vector<PowerUp> m_defaultPowerUpData;
    Quorb::Editor m_editor;
    std::string m_currentFileName, m_title, m_savedAt, m_followedAt;
    int m_currentAbc = 0;
    bool m_isStored = false, m_lookOnly = false, m_playMode = false;
    bool m_lacksAnswer = false;  // the trouble is that the store doesn't answer
    std::vector<std::string> m_undoStack;
    // The steps that are shown and saved; -1: the saved one has been cut off.
    int m_undoIdx = -1, m_saveIdx = -1;
    std::string m_savedJson, m_trouble, m_next;
    std::function<void()> m_then;
    std::unique_ptr<Simulation> m_simulation;
    std::string m_simulatedJson;
};
