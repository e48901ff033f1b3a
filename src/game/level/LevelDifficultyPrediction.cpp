#include "level/LevelDifficultyPrediction.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "LevelMoments.h"
#include "base/Log.h"
#include "content/ContentServices.h"
#include "design/Level.h"
#include "player/BackOffice.h"
#include "text/Text.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr std::size_t tooLong = 121;
constexpr std::int64_t hour = 3'600'000;
constexpr const char* file = "BoPred.data";

std::string readable(std::string_view body) {
    const std::u32string text = toCodePoints(body);
    return text.find(U'\uFFFD') == text.npos ? std::string(body) : "Game is unable to parse server result";
}

}  // namespace

LevelDifficultyPrediction::LevelDifficultyPrediction(Heart& game) : m_game(game) {
    if (const std::optional<Bytes> saved = readFile(game.engine.writable / file)) decode(*saved);
    game.islandMoments.shown.connect(*this, [this](int) { RefreshDataFromServer(); });
    game.levelMoments.read.connect(*this, [this](Level& level, const PlayedLevel& played) {
        if (played.type != CoreGameType::Regular ||
            GetDifficultyForRegularLevel(played.id) != Difficulty::Hard)
            return;
        level.UseHardChancePrediction();
    });
}

// Each prediction takes two bytes. If one byte is left over, none of them is believed.
void LevelDifficultyPrediction::decode(std::span<const std::uint8_t> body) {
    m_packedPredictions.clear();
    if (body.size() % 2 != 0) return;
    for (ByteReader reader(body, file); reader.left() > 0;) m_packedPredictions.push_back(reader.u16());
}

void LevelDifficultyPrediction::RefreshDataFromServer() {
    Engine& engine = m_game.engine;
    const std::string server = engine.settings.server("prediction");
    if (server.empty() || engine.clock.localMilliseconds() - m_lastRequestTime <= 12 * hour) return;
    std::vector<WebHeader> headers = {{"player_id", Utils::GetBOPlayerId(m_game.whiteboard)},
        {"curr_lvl", std::to_string(m_game.whiteboard.valueOf(CURRENT_LEVEL))},
        {"model_id", "level_difficulty"}, {"response_type", "Binary"}};
    std::string told;
    for (const WebHeader& each : headers)
        told += fmt::format("{}{}: {}", told.empty() ? "" : " ", each.name, each.value);
    headers.push_back({"Authorization", "Bearer " + engine.settings.key("prediction")});
    engine.web
        .send({.url = URLAntiCacheRandomizer(server + "/model-balancer"),
            .headers = std::move(headers),
            .largestReply = 1 << 16})
        ->ended.connect(*this, [this, told](const WebCall& reply) { take(reply, told); });
}

void LevelDifficultyPrediction::take(const WebCall& reply, const std::string& headers) {
    const int level = m_game.whiteboard.valueOf(CURRENT_LEVEL);
    if (!reply.ok())
        return report(fmt::format("Unable to retrieve prediction from BO server: {}, {} Level {}",
                          reply.error(), readable(reply.text()), level),
            headers, "Unable to retrieve prediction from BO server");
    const std::string got = fmt::format("prediction data from BO server: got {} bytes: content:{} level: {}",
        reply.body().size(), readable(reply.text()), level);
    if (reply.body().size() >= tooLong)
        return report("Invalid " + got, headers, "Invalid prediction data from BO server");

    decode(reply.body());
    ByteWriter packed;
    for (const std::uint16_t each : m_packedPredictions) packed.u16(each);
    replaceFile(m_game.engine.writable / file, packed.written());
    m_lastRequestTime = m_game.engine.clock.localMilliseconds();
    std::string levels = "Prediction data - levels: ";
    for (const std::uint16_t each : m_packedPredictions) levels += fmt::format("{},", each >> 2);
    m_game.engine.crashes.log(levels);
    report("VALID " + got, headers, "Player received valid prediction data");
    if (level > 900) m_game.engine.crashes.reportException("Player received valid prediction data > 900");
}

void LevelDifficultyPrediction::report(
    const std::string& message, const std::string& headers, std::string_view exception) const {
    for (const std::string& line : {message, headers}) {
        logWarning("{}", line);
        m_game.engine.crashes.log(line);
    }
    m_game.engine.crashes.reportException(exception);
}

void LevelDifficultyPrediction::reportHard(int level) const {
    CrashReports& reports = m_game.engine.crashes;
    reports.logEvent("HardEmit", {{"LevelNumber", std::int64_t{level}}});
    reports.log(fmt::format("Player received hard emit for level {}", level));
    reports.reportException("Player received hard emit!");
}

LevelDifficultyPrediction::Difficulty LevelDifficultyPrediction::GetDifficultyForRegularLevel(
    int levelNumber) const {
    using enum Difficulty;
    static constexpr Difficulty difficulties[] = {Easy, Normal, Hard, NoPrediction};
    const auto found =
        std::ranges::find(m_packedPredictions, levelNumber, [](std::uint16_t packed) { return packed >> 2; });
    if (found == m_packedPredictions.end()) return NoPrediction;
    const Difficulty difficulty = difficulties[*found & 3];
    if (difficulty == Hard) reportHard(levelNumber);
    return difficulty;
}
