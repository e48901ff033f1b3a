#include "player/Installation.h"

#include "base/Log.h"
#include "base/Secrets.h"
#include "data/Digest.h"
#include "data/Json.h"
#include "device/CrashReports.h"
#include "text/Text.h"
#include "time/Clock.h"

#include <algorithm>
#include <charconv>
#include <ctime>

namespace {

// The install id is a secret: whoever knows it can sign in to the game server as this player.
std::string readOrCreateId(const Path& file) {
    std::string id;
    try {
        id = readTextFileOrThrow(file).value_or("");
        const auto printable = [](char letter) { return letter >= '\t' && letter <= '~'; };
        if (!id.empty() && std::ranges::all_of(id, printable)) return id;
        id = Guid::random().text();
        replaceFile(file, id);
    } catch (const DataError& error) {
        logError("{}", error.what());
        id = Guid::random().text();  // for this run only; the next one may find the old id again
    }
    return id;
}

// Older versions wrote the install id into their logs, and players send these to whoever helps them.
void cleanOldLogs(const Path& folder, const std::string& id) {
    for (const char* name : {"log-before.txt", "crashes.log", "crashes.log.old"}) {
        const std::optional<std::string> text = readTextFile(folder / name);
        if (text && text->find(id) != text->npos) replaceFile(folder / name, withoutSecrets(*text));
    }
}

}  // namespace

Installation::Installation(Path folder, std::string appVersion, const Clock& clock, CrashReports& crashes)
    : m_folder(std::move(folder)), m_appVersion(std::move(appVersion)), m_clock(clock), m_crashes(crashes) {
    const std::optional<Bytes> id = readFile(file("reportid.data"));
    if (id && id->size() >= 8) m_shortUserId = ByteReader(*id, "reportid.data").i64();
}

void Installation::GetOrCreateUniqueInstallId() {
    m_installId = readOrCreateId(file("uid.txt"));
    keepOutOfLogs(m_installId);
    cleanOldLogs(m_folder, m_installId);
}

void Installation::SaveShortUserID(const std::string& text) {
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) {
        const std::string message = fillText("ShortUserID {0} not valid {0}", text);
        m_crashes.reportException(message);
        throw DataError(message);
    }
    if (number == m_shortUserId) return;
    m_shortUserId = number;
    ByteWriter out;
    out.i64(number);
    if (!replaceFile(file("reportid.data"), out.written()))
        m_crashes.reportException("Unable to save or update reportid file");
    const std::string player = fmt::format("{} ({})", ConvertNumberToAlphaNumeric(number), number);
    m_crashes.setUser(player);
    logInfo("The server knows this player as {}", player);
}

std::string Installation::ConvertNumberToAlphaNumeric(std::int64_t number) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZ123456789";
    std::string text;
    do text.insert(text.begin(), digits[static_cast<std::size_t>(number) % digits.size()]);
    while ((number /= static_cast<std::int64_t>(digits.size())) > 0);
    return text;
}

bool Installation::IsNewVersion() const {
    const std::optional<std::string> last = readTextFile(file("appversion"));
    return last && *last != m_appVersion;
}

bool Installation::CheckUpdateAplication() {
    const bool isNew = IsNewVersion();
    if (isNew || !hasMarker("appversion"))
        replaceFile(file("appversion"), bytesOf(m_appVersion), Flush::bySystem);
    return isNew;
}

bool Installation::hasMarker(std::string_view name) const { return isThere(file(name)); }

void Installation::writeMarker(std::string_view name) const {
    if (hasMarker(name)) return;
    const std::time_t local = m_clock.localMilliseconds() / 1000;
    std::tm time{};
    gmtime_r(&local, &time);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &time);
    replaceFile(file(name), text);
}
