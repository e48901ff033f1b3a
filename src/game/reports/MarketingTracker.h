#pragma once

#include "Feature.h"
#include "net/protocol/ReportRecords.h"

// Something that marketing wants to know of a player: that he came back on the next day, has got to
// level 20, has bought something.
struct MarketingEvent {
    const char* m_name;
    int m_id = -1;  // number of the event at the game server; -1: the server doesn't know it
    bool m_sendOnce = true;

    static const MarketingEvent Session_2, Session_10, Session_25, Session_50, Level_4, Level_20, Level_45,
        Level_100, Level_200, WatchedAd, ConnectFB, Deposit, FirstDeposit, InitiatedCheckout, D1_Retention,
        D7_Retention, D30_Retention, Finish_Chapter_2, Finish_Area_3, Finish_Area_4, Place_crystals,
        Explore_area_4;
};

// Tells the analytics service and the game server of marketing events. For the server, events wait in a file
// until it has confirmed them; without a server nothing is kept.
class MarketingTracker : public Tracked {
public:
    explicit MarketingTracker(Program& program);
    void begin(Heart& game) { m_game = game; }
    void startSending();  // starts sending to the server; until then events are kept

    void report(const MarketingEvent& event);
    void ReportLogin(const std::string& advertisingId, const std::string& vendorID);
    void ReportLevelUp();  // to be called when a level was won
    void ReportPurchase();
    void ReportAreaCompleted();

private:
    template <class Event>
    void keep(Event event);
    void save() const;
    void send();

    Program& m_program;
    Ref<Heart> m_game;
    std::vector<Protocol::Any<Protocol::MEvent>> m_events;
    bool m_sends = false, m_sending = false;
    bool m_loginWaits = false;
};
