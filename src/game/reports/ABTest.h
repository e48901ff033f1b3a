#pragma once

#include "Feature.h"
#include "data/Record.h"
#include "net/Operation.h"
#include "net/protocol/SessionRecords.h"

struct ReadLevel;

// The experiments that run, as the game server tells them: which part of the players gets more or fewer
// moves, and in which levels.
struct ABTestConfig {
    struct SegmentLevelModifier {
        int fromLevel = 0, toLevel = 0;  // `toLevel` itself is left out
        int deltaMoves = 0;
        RECORD(SegmentLevelModifier, fromLevel, toLevel, deltaMoves)
    };
    struct Experiment {
        std::string id;
        float part = 0;  // the part of all players that takes part
        std::vector<SegmentLevelModifier> segmentLevelModifiers;
        RECORD(Experiment, id, part, segmentLevelModifiers)
    };
    std::vector<Experiment> experiments;
    RECORD(ABTestConfig, experiments)
};

// Tries out changes of levels on some of the players. An experiment gives levels more moves or fewer.
// Besides, each player belongs to a group, A, B or C, which says which variation of a level he gets. Players
// keep their experiment and their group, also while there is no server.
class ABTest : public Tracked {
public:
    explicit ABTest(Program& program);
    void begin(Heart& game);
    void ReloadConfiguration();  // asks the server for the experiments

    // Id of the player's experiment. Empty if he is in none.
    [[nodiscard]] const std::string& MyExperiment() const { return m_currentExperiment; }
    // The name of the player's group, such as "_A". The first report puts him into group A. When newer levels
    // have been downloaded, he gets a group at random.
    [[nodiscard]] std::string_view ToBOReport() const;
    void RandomizeAbcGroup();

private:
    void take(const std::string& text);
    void assign();
    void draw();
    [[nodiscard]] const ABTestConfig::Experiment* experiment(std::string_view id) const;
    void ModifyLevel(const ReadLevel& read) const;

    Program& m_program;
    Ref<Heart> m_game;
    std::optional<ABTestConfig> m_config;
    int m_configHash = 0;
    std::string m_currentExperiment;
    RequestDocOp m_request;
    bool m_asked = false;
};
