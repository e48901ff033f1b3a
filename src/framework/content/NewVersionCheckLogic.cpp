/*
 * Update() fetches a version text and, over several frames, waits for it; the text is then
 * compared with the program's own version. An update is forced only by a well-formed, higher
 * version with as many parts. Without a server, after a timeout or a failed request, the check
 * ends and the start goes on.
 */
#include "content/NewVersionCheckLogic.h"

#include "base/Log.h"
#include "text/Text.h"

#include <algorithm>

namespace {
constexpr Seconds longestWait = 3;
}

NewVersionCheckLogic::NewVersionCheckLogic(ContentServices services, std::string appVersion)
    : m_services(std::move(services)), m_appVersion(std::move(appVersion)) {}

bool NewVersionCheckLogic::Update() {
    if (m_services.server.empty()) return true;
    if (!m_request)
        m_request =
            m_services.web.get(URLAntiCacheRandomizer(m_services.server + "/android_app_version.txt"));
    m_timeOut += m_services.clock.frame();
    // Tested before the result, so an answer first seen in the frame that passes the limit is
    // dropped.
    if (m_timeOut > longestWait) {
        m_request->cancel();
        return true;
    }
    if (m_request->running()) return false;
    if (m_request->ok())
        m_forceUpdate = !parseAndCheckCurrentVersion(m_request->text());
    else
        report("<NewVersionCheckLogic> onDownloadCompleted with Error: " + m_request->error());
    return true;
}

bool NewVersionCheckLogic::parseAndCheckCurrentVersion(std::string_view store) const {
    m_services.crashes.log(fmt::format(
        "<NewVersionCheckLogic> parseAndCheckCurrentVersion() currentVersion {} downloaded_version {}",
        m_appVersion, store));
    if (!trim(store).empty() && !IsValidVersionFormat(store))
        report(fmt::format(
            "<NewVersionCheckLogic> parseAndCheckCurrentVersion Invalid Downloaded version: {}", store));
    return !isOlderVersion(m_appVersion, store);
}

void NewVersionCheckLogic::report(const std::string& text) const {
    logWarning("{}", text);
    m_services.crashes.reportException(text + ", App Version:" + m_appVersion);
}

bool IsValidVersionFormat(std::string_view version) {
    // A negative value from versionFrom() marks a part that is no number, and one such part spoils
    // the whole version.
    return std::ranges::all_of(
        split(version, '.'), [](const std::string& part) { return versionFrom(part) >= 0; });
}

bool isOlderVersion(std::string_view program, std::string_view store) {
    if (!IsValidVersionFormat(program) || !IsValidVersionFormat(store)) return false;
    const std::vector<std::string> own = split(program, '.'), other = split(store, '.');
    // Versions of different length aren't compared: 1.2 against 1.2.1 gives false.
    if (own.size() != other.size()) return false;
    // Parts are compared as numbers, not as text: 1.9.0 is older than 1.10.0, since 1 - 1 is 0 and
    // 9 - 10 is negative.
    for (std::size_t i = 0; i < own.size(); ++i)
        if (const int difference = versionFrom(own[i]) - versionFrom(other[i])) return difference < 0;
    return false;
}
