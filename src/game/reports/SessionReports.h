#pragma once

#include "reports/BOReports.h"

namespace Clubs {
struct PlayerActionClub;
}

// Who plays, on what, with which settings; and what he presses outside of levels.
class SessionReports : public ReportFamily {
public:
    explicit SessionReports(BOReports& reports) : ReportFamily(reports) {}
    void begin(Heart& game);

    void ReportLogin(const std::string& advertisingId, const std::string& vendorId);
    void ReportRegistration();
    void ReportUserProfile(const std::string& linkedPlayerId);
    void ReportPlayerSettings(std::string_view button);
    void ReportKnowledgeBaseButtonEvent();
    void ReportLaunchFromLocalNotification(int notification);
    void ReportInviteAFriendClick();
    void ReportImportPGSFriendsClick();
    void ReportDownloadedAppFromDeepLink(const std::string& inviterId, const std::string& inviterPlatform);
    void ReportPlayerActionClub(const Clubs::PlayerActionClub& action);

private:
    void ReportSpecialOfferBundleDownloadStart(int version);
    void ReportSpecialOfferBundleDownloadEnd();
    void checkSignIns();  // one of them may have changed
    bool m_onFacebook = false, m_onGoogle = false, m_withApple = false;
    bool m_downloads = false;     // offers, and that has been told
    std::optional<int> m_offers;  // their version, when it was last looked at
};
