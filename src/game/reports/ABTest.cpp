#include "reports/ABTest.h"

#include "Engine.h"
#include "base/Log.h"
#include "base/Random.h"
#include "content/AssetManager.h"
#include "design/Level.h"
#include "net/ServerConnect.h"
#include "player/MurMurHash3.h"
#include "player/ids/ShopIds.h"
#include "reports/Downloads.h"
#include "text/Text.h"

namespace {

constexpr const char *m_configServerName = "ABTestConfig", *m_configFileName = "ABTest.cfg";
constexpr int ExperimentOn = 1, ExperimentOff = 0;

// The player's state remembers his experiment by a key that ends with its name.
std::string keyOf(const std::string& experiment) { return std::string(enumName(AB_TEST_)) + experiment; }

}  // namespace

ABTest::ABTest(Program& program) : m_program(program) {
    try {
        const std::optional<std::string> text =
            readTextFileOrThrow(program.engine.writable / m_configFileName);
        if (!text) return;
        m_config = readRecord<ABTestConfig>(*text, m_configFileName);
        m_configHash = MurMurHash3::GetHash(*text);
    } catch (const DataError& error) {
        program.engine.crashes.reportException(error.what());
    }
}

void ABTest::begin(Heart& game) {
    const bool first = !m_asked;
    m_asked = true;
    m_game = game;
    game.levels.OnRead.connect(*this, [this](const ReadLevel& read) { ModifyLevel(read); });
    game.assetManager.levels.OnDownloadEnd.connectOnce(this, &ABTest::RandomizeAbcGroup);
    assign();
    if (!first) return;
    if (downloadedAtStart(m_program.engine, game.assetManager.levels, levelsZip())) RandomizeAbcGroup();
    ReloadConfiguration();
}

// ---- What is tried ------------------------------------------------------------------------------

void ABTest::ReloadConfiguration() {
    if (!m_program.server.hasServer()) return;
    Protocol::RequestDoc request;
    request.name = m_configServerName;
    request.hash = m_configHash;
    using namespace Protocol;
    m_request.Start(
        m_program.server, std::move(request),
        [](const RequestDoc&, const std::string&) {
            logWarning("Failed to load ABTestConfig document. Can't connect to server");
        },
        [this](const RequestDoc&, const ReplyDoc* reply) {
            if (!reply || !reply->IsSuccess())
                return logWarning("Failed to load ABTestConfig document. Server error:'{}'",
                    reply ? reply->error.value_or("") : "");
            if (!reply->same) take(reply->doc.value_or(""));
        });
}

void ABTest::take(const std::string& text) {
    const int hash = MurMurHash3::GetHash(text);
    if (hash == m_configHash) return;
    try {
        m_config = readRecord<ABTestConfig>(text, m_configServerName);
    } catch (const DataError&) {
        m_program.engine.crashes.log(text);
        m_program.engine.crashes.reportException("Failed to deserialize ABTestConfig document");
        return;
    }
    m_configHash = hash;
    if (!replaceFile(m_program.engine.writable / m_configFileName, bytesOf(text), Flush::bySystem))
        m_program.engine.crashes.reportException("ABTest.cfg can't be written");
    assign();
}

// ---- On whom ------------------------------------------------------------------------------------

const ABTestConfig::Experiment* ABTest::experiment(std::string_view id) const {
    if (!m_config) return nullptr;
    const auto found = std::ranges::find(m_config->experiments, id, &ABTestConfig::Experiment::id);
    return found == m_config->experiments.end() ? nullptr : &*found;
}

// A player who is in an experiment, or was left out of it, stays so as long as it exists.
void ABTest::assign() {
    if (!m_game) return;
    Whiteboard& values = m_game->whiteboard;
    m_currentExperiment.clear();
    const std::string any = keyOf("");
    for (const auto& [key, entry] : values.GetItems()) {
        if (!key.starts_with(any)) continue;
        const std::string assigned = key.substr(any.size());
        if (experiment(assigned)) {
            if (entry->Value() == ExperimentOn) m_currentExperiment = assigned;
            return;
        }
        values.RemoveData(std::string(key));
        break;
    }
    draw();
}

void ABTest::draw() {
    if (!m_config || m_config->experiments.empty()) return;
    float left = LooseRandom().range(0.f, 1.f);
    for (const ABTestConfig::Experiment& each : m_config->experiments) {
        left -= each.part;
        if (left >= 0) continue;
        m_game->whiteboard.SetKeyValue(keyOf(each.id), ExperimentOn);
        m_currentExperiment = each.id;
        return;
    }
    m_game->whiteboard.SetKeyValue(keyOf(m_config->experiments.front().id), ExperimentOff);
}

void ABTest::ModifyLevel(const ReadLevel& read) const {
    const ABTestConfig::Experiment* mine = experiment(m_currentExperiment);
    if (!mine || read.level.turnsMax == 0) return;  // a level against the clock has no moves
    for (const ABTestConfig::SegmentLevelModifier& each : mine->segmentLevelModifiers) {
        if (read.id < each.fromLevel || read.id >= each.toLevel) continue;
        read.level.turnsMax = std::max(1, withinValue(std::int64_t{read.level.turnsMax} + each.deltaMoves));
        return;
    }
}

// ---- A, B or C ----------------------------------------------------------------------------------

void ABTest::RandomizeAbcGroup() {
    if (m_game) m_game->whiteboard.GetData(ABC_GROUP)->SetValue(LooseRandom().range(0, 3));
}

std::string_view ABTest::ToBOReport() const {
    constexpr std::string_view groups[] = {"_A", "_B", "_C"};
    const int group = m_game ? m_game->whiteboard.GetData(ABC_GROUP)->Value() : 0;
    if (group < 0 || group >= static_cast<int>(std::size(groups)))
        throw std::runtime_error("ABTest wrong group assigned");
    return groups[group];
}
