/*
 * Declares the service that owns all reporters and connects them to the game. The reporters are
 * only declared by name, so including this header doesn't pull in theirs.
 */
#pragma once

#include "Feature.h"
#include "device/CrashReports.h"

#include <memory>

class ABTest;
class BOReports;
class EventReports;
class LevelReports;
class MarketingTracker;
class MovementReports;
class QuestReports;
class SessionReports;
class ShopReports;
struct AdvertisingId;

// Listens to the game, and tells the back office, the analytics service and marketing what players do. It
// knows the features, and no feature knows it.
class AnalyticsReport : public Service {
public:
    explicit AnalyticsReport(Program& program);
    ~AnalyticsReport() override;

private:
    void begin(Heart& game) override;
    void waitForConsent(Heart& game);
    void startSending();
    void login();
    void askForAdvertisingId(std::function<void(const AdvertisingId&)> then);
    void AdvertisingIdentifierCallback(const AdvertisingId& answer);
    void onApplicationPause(bool pauseStatus);
    void listenToLevels();
    void tellLevel(std::string_view event, std::vector<CrashReports::Parameter> more);
    void tellMarketing(Heart& game);
    void tellAnalytics(Heart& game);
    void ReportPlayerProgress(std::string_view step, std::string_view which);
    void buttonPressed(const std::string& path);
    void popupShown(std::string_view key);
    void popupOpensByItself(PopupID id);
    void listenToCopies(Heart& game);

    Program& m_program;
    // The order of these members is the order in which they are made, and later ones take
    // references to earlier ones: m_reports needs m_experiments, m_movements needs m_levels, and
    // m_quests needs m_movements. They are destroyed in reverse, so no reference outlives its
    // target.
    std::unique_ptr<ABTest> m_experiments;
    std::unique_ptr<BOReports> m_reports;
    std::unique_ptr<MarketingTracker> m_marketing;
    std::unique_ptr<LevelReports> m_levels;
    std::unique_ptr<MovementReports> m_movements;
    std::unique_ptr<QuestReports> m_quests;
    std::unique_ptr<ShopReports> m_shop;
    std::unique_ptr<EventReports> m_events;
    std::unique_ptr<SessionReports> m_session;

    bool m_launchTold = false;
    std::optional<std::string> m_advertisingId;  // set once the device has answered
    std::string m_vendorID;
    // UTC milliseconds at which the pause began. Has a value only between a pause and the return
    // from it.
    std::optional<std::int64_t> m_pauseStartTime;
};
