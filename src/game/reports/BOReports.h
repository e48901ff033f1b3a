#pragma once

#include "Feature.h"
#include "content/BalanceData.h"
#include "reports/BOEvents.h"

class ABTest;
class BOClient;
class GameEvent;
enum class EventType : int;

// The numbers by which the back office knows goods.
namespace BOProduct {
inline constexpr const char *Coins = "1", *Stars = "2", *Lives = "3", *Moves = "100", *Lanterns = "80",
                            *ChallengePoints = "70", *Flowers = "60";
}

// Makes records for the back office, and fills in what all of them have in common. Whoever reports
// gives the rest.
class BOReports : public Service {
public:
    BOReports(Program& program, const ABTest& experiments);
    using Service::game;
    [[nodiscard]] BOClient& client() const { return *m_client; }

    using Values = std::vector<BOBaseEvent::Value>;
    void report(BOKind kind, const Values& values) { report(BOBaseEvent(kind), values); }
    void report(BOBaseEvent event, const Values& values);
    void FillBaseEvent(BOBaseEvent& event);

    // A session lasts from one login to the next.
    void startSession();
    // Marks all records that are made while this popup is open as belonging together.
    void SetPopupOpen(SceneObject& popup);
    [[nodiscard]] std::string getSessionID() const;

    [[nodiscard]] int clubId() const;  // -1: the player is in no club
    [[nodiscard]] int networkId() const;
    [[nodiscard]] int getBOSegmentGroupID() const;  // 999: the player is in no group
    [[nodiscard]] Json getCurrentEventsList() const;
    [[nodiscard]] const Json& levelVersion() const { return m_levelVersion; }  // null when there is none
    // The store's name for this product of the back office; none if it isn't in the catalogue.
    [[nodiscard]] const std::string* storeProduct(std::string_view offerBackOfficeID) const;

    // Names and keys at the back office
    [[nodiscard]] static std::string WbIdToProductId(WhiteboardPredefinedId id);
    [[nodiscard]] static std::string EventKeyId(const GameEvent& event);
    [[nodiscard]] static std::string EventKeyName(EventType type);
    [[nodiscard]] static std::string CurrentChallengeKeyId(const Whiteboard& values);
    [[nodiscard]] static std::string LevelKeyId(std::string_view levelName, bool legendary);
    [[nodiscard]] static std::string movementSourceTypeNameById(int source);

    std::string m_lastLevelName;        // of the level that was begun last
    bool IsLegendary = false;           // whether that level is one of the arena's
    std::string adWatch = "Undefined";  // the key of the video that was offered last

private:
    void begin(Heart& game) override;
    void checkClock(std::int64_t now);
    void readProducts();
    void readLevelVersion();

    Program& m_program;
    const ABTest& m_experiments;
    Ref<BOClient> m_client;
    std::string m_sessionId, m_popupSessionID;
    Ref<SceneObject> m_popup;
    std::int64_t m_lastEventTime = 0;
    int m_lastEventOrder = 0;
    std::int64_t m_number = 0;  // number of the last record of this installation
    std::map<std::string, std::string, std::less<>> m_allProducts;
    Json m_levelVersion;
    mutable std::optional<SegmentBallanceData> m_segments;  // read when first needed
};

// The base of classes that each report one side of the game. They listen to the game as a service
// does: no feature knows them.
class ReportFamily {
public:
    operator const Tracked&() const { return m_reports; }
    [[nodiscard]] LifeToken lifeToken() const { return m_reports.lifeToken(); }

protected:
    explicit ReportFamily(BOReports& reports) : m_reports(reports) {}
    [[nodiscard]] Heart& game() const { return m_reports.game(); }
    using enum BOField;
    BOReports& m_reports;
};
