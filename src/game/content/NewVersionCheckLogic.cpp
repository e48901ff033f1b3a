#include "content/NewVersionCheckLogic.h"

#include "base/Log.h"
#include "text/Text.h"

#include <algorithm>

namespace {
constexpr Seconds longestWait = 3;
}

NewVersionCheckLogic::NewVersionCheckLogic(ContentServices services, std::string appVersion)
    : services_(std::move(services)), appVersion_(std::move(appVersion)) {}

bool NewVersionCheckLogic::Update() {
    if (services_.server.empty()) return true;
    if (!request_)
        request_ = services_.web.get(URLAntiCacheRandomizer(services_.server + "/android_app_version.txt"));
    m_timeOut += services_.clock.frame();
    if (m_timeOut > longestWait) {
        request_->cancel();
        return true;
    }
    if (request_->running()) return false;
    if (request_->ok())
        m_forceUpdate = !parseAndCheckCurrentVersion(request_->text());
    else
        report("<NewVersionCheckLogic> onDownloadCompleted with Error: " + request_->error());
    return true;
}

bool NewVersionCheckLogic::parseAndCheckCurrentVersion(std::string_view store) const {
    services_.crashes.log(fmt::format(
        "<NewVersionCheckLogic> parseAndCheckCurrentVersion() currentVersion {} downloaded_version {}",
        appVersion_, store));
    if (!trim(store).empty() && !IsValidVersionFormat(store))
        report(fmt::format(
            "<NewVersionCheckLogic> parseAndCheckCurrentVersion Invalid Downloaded version: {}", store));
    return !isOlderVersion(appVersion_, store);
}

void NewVersionCheckLogic::report(const std::string& text) const {
    logWarning("{}", text);
    services_.crashes.reportException(text + ", App Version:" + appVersion_);
}

bool IsValidVersionFormat(std::string_view version) {
    return std::ranges::all_of(
        split(version, '.'), [](const std::string& part) { return versionFrom(part) >= 0; });
}

bool isOlderVersion(std::string_view program, std::string_view store) {
    if (!IsValidVersionFormat(program) || !IsValidVersionFormat(store)) return false;
    const std::vector<std::string> own = split(program, '.'), other = split(store, '.');
    if (own.size() != other.size()) return false;
    for (std::size_t i = 0; i < own.size(); ++i)
        if (const int difference = versionFrom(own[i]) - versionFrom(other[i])) return difference < 0;
    return false;
}
