#pragma once

#include "Feature.h"
#include "data/Record.h"
#include "net/Operation.h"
#include "net/protocol/SessionRecords.h"

struct ReadLevel;

// Which parts of the players get other levels, as the game server tells.
struct ABTestConfig {
    struct SegmentLevelModifier {
        int fromLevel = 0, toLevel = 0;  // the last one is left out
        int deltaMoves = 0;
        RECORD(SegmentLevelModifier, fromLevel, toLevel, deltaMoves)
    };
    struct Experiment {
        std::string id;
        float part = 0;  // of all players
        std::vector<SegmentLevelModifier> segmentLevelModifiers;
        RECORD(Experiment, id, part, segmentLevelModifiers)
    };
    std::vector<Experiment> experiments;
    RECORD(ABTestConfig, experiments)
};

// Two things are tried on players, and both stay theirs: an experiment may give levels more moves or fewer, and the group A, B
// or C says which variation of a level they get. Neither depends on whether there is a server.
class ABTest : public Tracked {
public:
    explicit ABTest(Program& program);
    void begin(Heart& game);
    void ReloadConfiguration();  // asks the server for it

    [[nodiscard]] const std::string& MyExperiment() const { return m_currentExperiment; }  // empty: in none
    // The group's name, "_A". The first report puts everybody into that one; newer levels bring a group by chance.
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
