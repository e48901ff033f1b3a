#pragma once

#include "content/ContentServices.h"

// Asks whether the store has a newer program than this one, and lets the start go on when no answer
// comes in time.
class NewVersionCheckLogic {
public:
    NewVersionCheckLogic(ContentServices services, std::string appVersion);
    bool Update();  // to be called once a frame, until it returns true: the check is over
    [[nodiscard]] bool IsNeedForceUpdate() const { return m_forceUpdate; }

private:
    [[nodiscard]] bool parseAndCheckCurrentVersion(std::string_view store) const;
    void report(const std::string& text) const;

    ContentServices m_services;
    std::string m_appVersion;
    std::shared_ptr<WebCall> m_request;
    Seconds m_timeOut = 0;
    bool m_forceUpdate = false;
};

// Whether the program is older than the store's: the first part that differs decides. False when one of the
// texts isn't a version.
bool isOlderVersion(std::string_view program, std::string_view store);
bool IsValidVersionFormat(std::string_view version);
