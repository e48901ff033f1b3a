/*
 * Reports what concerns a session and the player's accounts rather than the play itself: login,
 * registration, profile, settings, invitations, clubs and the download of special offers. begin()
 * connects the signals and notes the present state of sign-ins and offers, so that later checks
 * can tell a change from what was there before. checkSignIns() and the two download methods work
 * on this remembered state, while the other reports are put together from current values when they
 * are called.
 */
#include "reports/SessionReports.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "clubs/Clubs.h"
#include "content/AssetManager.h"
#include "friends/Invitations.h"
#include "friends/PlayTogetherManager.h"
#include "platform/AudioManager.h"
#include "platform/DeviceServices.h"
#include "player/ids/DeviceIds.h"
#include "reports/Downloads.h"
#include "settings/SettingsMenu.h"
#include "widgets/LocalizationManager.h"

namespace {

// "UTC+3"; half hours are left out.
std::string timezoneText(std::int64_t aheadMilliseconds) {
    // The division drops the remainder towards zero: 19,800,000 ms, five and a half hours, gives
    // "UTC+5", and the same behind UTC gives "UTC-5". The + in the format writes a sign for zero
    // too, as "UTC+0".
    return fmt::format("UTC{:+d}", aheadMilliseconds / 3'600'000);
}

std::string languageName() {
    // Reads the global LocalizationManager, which must exist before a login or a setting is
    // reported.
    return std::string(
        enumName(static_cast<SystemLanguage>(LocalizationManager::instance->GetCurrentSystemLanguage())));
}

std::string_view onOff(bool on) { return on ? "on" : "off"; }

}  // namespace

void SessionReports::begin(Heart& game) {
    game.feature<AudioManager>()->OnPlayerSettings.connect(this, &SessionReports::ReportPlayerSettings);
    game.settingsUsed.connect(this, &SessionReports::ReportPlayerSettings);
    ZipDataManager& offers = game.assetManager.specialOffers;
    offers.OnDownloadStart.connectOnce(this, &SessionReports::ReportSpecialOfferBundleDownloadStart);
    offers.OnDownloadEnd.connectOnce(this, &SessionReports::ReportSpecialOfferBundleDownloadEnd);
    // The offers may have been downloaded before this game began.
    const int here = offers.ReadVersionInWritableDirectory();
    // With no version remembered yet, downloadedAtStart() decides. Later the version in the
    // directory is compared with the remembered one: 7 remembered and 8 found means that a
    // download has ended unnoticed.
    if (m_offers ? here != *m_offers : downloadedAtStart(game.engine, offers, specialOfferZip()))
        ReportSpecialOfferBundleDownloadEnd();
    // Needed for the case in which nothing was reported; otherwise the method called above has
    // already stored the version.
    m_offers = here;
    const DeviceServices& services = game.engine.scene.shared<DeviceServices>();
    services.facebookManager->OnLogin.connectOnce(this, &SessionReports::checkSignIns);
    services.googleManager->OnConnectionChange.connectOnce(this, &SessionReports::checkSignIns);
    // The manager for Apple may be null, so each use of it is checked; those for Facebook and
    // Google must be there.
    if (services.appleSignInManager)
        services.appleSignInManager->OnConnectionChange.connectOnce(this, &SessionReports::checkSignIns);
    // The present state is taken over without a report. Otherwise the first check would tell of an
    // old sign-in as if it had just happened.
    m_onFacebook = services.facebookManager->IsLoggedIn();
    m_onGoogle = services.googleManager->IsLoggedIn();
    m_withApple = services.appleSignInManager && services.appleSignInManager->IsLoggedIn();
    game.islandMoments.shown.connect(*this, [this](int) {
        // Compares again when the island appears, which costs no record if nothing has changed.
        checkSignIns();
        auto* settings = this->game().feature<SettingsMenu>();  // this feature is built only with the island
        if (settings)
            settings->OnHelpCentre.connectOnce(this, &SessionReports::ReportKnowledgeBaseButtonEvent);
    });
    // Invitations, friends' games and clubs are features that a game may lack; their reports are
    // then simply not connected.
    if (auto* invitations = game.feature<Invitations>()) {
        invitations->OnInvite.connectOnce(this, &SessionReports::ReportInviteAFriendClick);
        invitations->OnInstalledByFriend.connectOnce(this, &SessionReports::ReportDownloadedAppFromDeepLink);
    }
    if (auto* games = game.feature<PlayTogetherManager>())
        games->OnImport.connectOnce(this, &SessionReports::ReportImportPGSFriendsClick);
    if (auto* clubs = game.feature<Clubs::Clubs>())
        clubs->OnPlayerAction.connect(this, &SessionReports::ReportPlayerActionClub);
}

// The session is started before the record is built. The settings are a picture of this moment,
// and for the switches read from the whiteboard any value but 0 counts as on.
void SessionReports::ReportLogin(const std::string& advertisingId, const std::string& vendorId) {
    m_reports.startSession();
    const Whiteboard& values = game().whiteboard;
    const Engine& engine = game().engine;
    const DeviceServices& services = game().engine.scene.shared<DeviceServices>();
    const Json settings = {{"notification", onOff(values.valueOf(NOTIFICATION_PERMISSION) != 0)},
        {"language", languageName()}, {"sound", onOff(values.valueOf(SOUNDF_EFFECTS) != 0)},
        {"music", onOff(values.valueOf(MUSIC) != 0)},
        {"facebook", onOff(services.facebookManager->IsLoggedIn())}, {"apple", onOff(false)},
        {"google", onOff(services.googleManager->IsLoggedIn())}};
    // Values below 2 don't count as a date and are reported as -1. Others are widened to 64 bits
    // before they are multiplied, as 1,700,000,000 times 1000 doesn't fit into an int.
    const int registered = values.valueOf(REG);
    auto* clubs = game().feature<Clubs::Clubs>();
    // The time zone is found as local time minus UTC, so 7,200,000 ms gives "UTC+2". The vendor's
    // id stands in when the advertising id is empty. The club id is asked for only after
    // EnsureUid() has agreed, and is 0 otherwise.
    m_reports.report(BOKind::BOLogin,
        {{timezone, timezoneText(engine.clock.localMilliseconds() - engine.clock.utcMilliseconds())},
            {device_id, game().installation.InstallId()}, {device_description, engine.device.model()},
            {os_version, engine.device.system()},
            {resolution, fmt::format("{}x{}", engine.device.screenWidth(), engine.device.screenHeight())},
            {device_advertising_id, advertisingId.empty() ? vendorId : advertisingId},
            {registration_date, registered >= 2 ? std::int64_t{registered} * 1000 : -1},
            {level_version, m_reports.levelVersion()}, {event_complex_map1, settings},
            {segment_group_id, m_reports.getBOSegmentGroupID()},
            {attribute_value1, clubs && clubs->EnsureUid() ? clubs->MyId() : 0}});
}

void SessionReports::ReportRegistration() {
    // REG goes out as it stands, without the lower bound that ReportLogin applies, so it has to be
    // set before this call.
    m_reports.report(
        BOKind::BORegistration, {{registration_date, std::int64_t{game().whiteboard.valueOf(REG)} * 1000}});
}

// Reports the profile that was kept when the player signed in; without one there is nothing to tell.
void SessionReports::ReportUserProfile(const std::string& linkedPlayerId) {
    // The last argument turns exceptions off: text that can't be parsed gives a discarded value,
    // which isn't an object and ends the method on the next line.
    const Json profile = Json::parse(game().prefs.Get("fb_profile", std::string()), nullptr, false);
    if (!profile.is_object()) return;
    // Gives an empty text if the member is missing or isn't a string, so a profile with gaps is
    // still reported. The iterator is read only after the check for an object.
    const auto text = [](const Json& of, const char* member) {
        const auto found = of.is_object() ? of.find(member) : of.end();
        return of.is_object() && found != of.end() && found->is_string() ? found->get<std::string>() : "";
    };
    // The address lies two levels down, in "data" and then "url". value() throws on anything but
    // an object, which is why picture is checked again below before it is asked for "data".
    const Json picture = profile.value("picture", Json::object());
    const std::string sex = text(profile, "gender");
    m_reports.report(BOKind::BOUserProfile,
        {{country, ""}, {email, text(profile, "email")}, {first_name, text(profile, "first_name")},
            {last_name, text(profile, "last_name")},
            {gender, sex == "male"     ? "1"
                     : sex == "female" ? "2"
                                       : "0"},
            {language, text(profile, "locale")}, {town, ""},
            {url_picture,
                picture.is_object() ? text(picture.value("data", Json::object()), "url") : std::string()},
            {social_id, text(profile, "id")}, {social_type_id, 1}, {linked_player_id, linkedPlayerId}});
}

// ---- What is downloaded, and where the player has signed in -------------------------------------

void SessionReports::ReportSpecialOfferBundleDownloadStart(int version) {
    // Tells the method for the end that the beginning has been reported, so that it isn't told
    // twice.
    m_downloads = true;
    m_reports.report(BOKind::ReportSpecialOfferBundleDownloadStart,
        {{player_action_id, 80}, {attribute_name2, std::to_string(version)}});
}
void SessionReports::ReportSpecialOfferBundleDownloadEnd() {
    // The version is read from the directory, as the signal for the end brings none.
    const int version = game().assetManager.specialOffers.ReadVersionInWritableDirectory();
    // If the download began before this class could listen, its beginning is reported now.
    if (!m_downloads) ReportSpecialOfferBundleDownloadStart(version);
    // Must come after the call above, which sets the flag again. Cleared, it makes the next
    // download report its own beginning.
    m_downloads = false;
    // Without this, the next begin() would take the version for a new one and report the same
    // download again.
    m_offers = version;
    m_reports.report(BOKind::ReportSpecialOfferBundleDownloadFinish,
        {{player_action_id, 81}, {attribute_name2, std::to_string(version)}});
}

void SessionReports::checkSignIns() {
    const DeviceServices& services = game().engine.scene.shared<DeviceServices>();
    // Stores the new state and reports it only if it differs from the old. After a sign-in the
    // first check sends 1 and a second one sends nothing; a sign-out sends 0.
    const auto tell = [this](bool& known, bool now, std::string_view name) {
        if (std::exchange(known, now) != now)
            m_reports.report(BOKind::BOPlayerLoginSettings,
                {{player_action_id, 28}, {attribute_name1, name}, {attribute_value1, now ? 1 : 0}});
    };
    // Whichever service gave the signal, the others are compared too, so one handler serves them
    // all.
    tell(m_onFacebook, services.facebookManager->IsLoggedIn(), "Facebook connection");
    tell(m_onGoogle, services.googleManager->IsLoggedIn(), "Google connection");
    if (services.appleSignInManager)
        tell(m_withApple, services.appleSignInManager->IsLoggedIn(), "Apple connection");
}

// ---- What is pressed ----------------------------------------------------------------------------

void SessionReports::ReportPlayerSettings(std::string_view button) {
    // Besides the button, the record holds the state of music, sound, notifications and language,
    // whichever of them was used. The values are read now, so a setting has to be stored before
    // its signal is sent.
    const Whiteboard& values = game().whiteboard;
    m_reports.report(BOKind::BOPlayerActionSettings,
        {{player_action_id, 28}, {attribute_name1, button}, {attribute_value1, values.valueOf(MUSIC)},
            {attribute_value2, values.valueOf(SOUNDF_EFFECTS)},
            {attribute_value3, values.valueOf(NOTIFICATION_PERMISSION)}, {attribute_name2, languageName()},
            {attribute_name3, values.PlayerName}});
}

void SessionReports::ReportKnowledgeBaseButtonEvent() {
    m_reports.report(BOKind::BOProgressFirstEnterSceneEvent, {{player_action_id, 30}});
}

void SessionReports::ReportInviteAFriendClick() {
    m_reports.report(BOKind::InviteAFriendClick, {{player_action_id, 70}});
}
void SessionReports::ReportImportPGSFriendsClick() {
    m_reports.report(BOKind::ImportPGSFriendsClick, {{player_action_id, 71}});
}
void SessionReports::ReportDownloadedAppFromDeepLink(
    const std::string& inviterId, const std::string& inviterPlatform) {
    m_reports.report(BOKind::DownloadedAppFromDeepLink,
        {{attribute_name1, inviterId}, {attribute_name2, inviterPlatform}});
}

void SessionReports::ReportLaunchFromLocalNotification(int notification) {
    m_reports.report(BOKind::BOLaunchFromLocalNotification,
        {{player_action_id, 40}, {log_source_id, "26"}, {attribute_name1, std::to_string(notification)}});
}

void SessionReports::ReportPlayerActionClub(const Clubs::PlayerActionClub& action) {
    using enum Clubs::ClubAction;
    // Reached through the signal of the clubs, so the feature is there. The player may still be in
    // no club, and club is then empty.
    const Clubs::Clubs& clubs = *game().feature<Clubs::Clubs>();
    const std::optional<Clubs::Club>& club = clubs.MyClub();
    std::string leader;
    // The list of players may be absent as well. The first leader found is taken, and without one
    // the id stays an empty text.
    if (club && club->players)
        for (const Clubs::Player& each : *club->players)
            if (each.role == Clubs::Roles::Leader && leader.empty()) leader = std::to_string(each.id);
    const bool entered = action.action == CreateClub || action.action == JoinClub;
    BOBaseEvent event(BOKind::BOPlayerActionClub);
    // Without a club the texts are empty and the lowest level is "-1". The description is sent
    // only when the player has just created or joined the club.
    BOReports::Values told = {{log_source_id, "25"}, {player_action_id, static_cast<int>(action.action)},
        {clan_leader_id, leader}, {clan_role_id, std::to_string(static_cast<int>(clubs.MyRole()))},
        {attribute_name1, action.msg},
        {attribute_name2, !club               ? ""
                          : club->privat == 1 ? "Private"
                                              : "Public"},
        {attribute_name3, std::to_string(club ? club->minLevel : -1)},
        {attribute_name4, club && entered ? club->description : ""}, {player_target_id, action.target},
        {clan_name, club ? club->name : ""}, {complex_attribute_02, m_reports.getCurrentEventsList()}};
    // The three actions below may be about another club than the player's present one. Then the id of that
    // club is reported.
    if (action.action == AskToJoinClub)
        told.push_back({clan_id, game().prefs.Get("ClubAskedToJoin", std::string("-1"))});
    // The club's id comes from the preferences, with "-1" if none was kept there.
    if (action.action == LeaveClub)
        told.push_back({clan_id, game().prefs.Get("ClubLeft", std::string("-1"))});
    // Here the action itself brings the id. As the three conditions exclude one another, at most
    // one clan_id is added.
    if (action.action == OnLoginClub) told.push_back({clan_id, std::to_string(action.clubId)});
    m_reports.report(std::move(event), told);
}
