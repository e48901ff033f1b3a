#pragma once

#include "reports/BOReports.h"

namespace Clubs {
struct PlayerActionClub;
}

// Reports who plays, on what, with which settings, and what he presses outside of levels.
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
    void checkSignIns();  // reports sign-ins that have changed
    bool m_onFacebook = false, m_onGoogle = false, m_withApple = false;
    bool m_downloads = false;     // offers are being downloaded, and that was reported
    std::optional<int> m_offers;  // the version of the offers when it was last looked at
};
