#pragma once

#include "content/SpecialOffer.h"
#include "events/EventTypes.h"
#include "player/Whiteboard.h"

// Says which special offers the player may buy now. That depends on what he has bought so far, on his level,
// on the quest that he did last, and on the live event that runs.
//
// Some offers run for a while and then rest; the player's state holds when they began. `nextChange` is the
// time to call `look` again.
class OfferRules {
public:
    struct Deposit {
        int time = 0;  // seconds since 1970
        float amount = 0;
        std::string backOfficeID = {};
    };
    struct SellingEvent {
        EventType type;
        std::string name;
        int ends = 0;
    };
    struct Today {
        int now = 0, daysFromRegistration = 0, maxLevel = 0;
        std::optional<SellingEvent> event = {};
        bool sells = true;  // false: nothing can be bought now, so no offer begins, since nobody would see it
    };
    using List = std::vector<const SpecialOffer*>;

    OfferRules(const std::vector<SpecialOffer>& offers, Whiteboard& player)
        : m_offers(offers), m_player(player) {}

    // Before the server has told what the player has bought, there are no offers at all.
    void SetDeposits(std::vector<Deposit> deposits);
    void addDeposit(Deposit deposit);
    [[nodiscard]] bool known() const { return m_deposits.has_value(); }
    [[nodiscard]] float GetMaxDepositAmount() const;

    void look(const Today& today);
    // Offers that are sold in a popup of their own.
    [[nodiscard]] const List& getStandAloneSpecialOffers() const { return m_standAlone; }
    [[nodiscard]] const List& getShopSpecialOffers() const { return m_shop; }
    [[nodiscard]] bool isSoldOut(EventType event) const {
        return m_today.event && m_today.event->type == event && getScheduledSpecialOffer().empty();
    }
    // The offer for a player who has little gold when his moves run out.
    [[nodiscard]] const SpecialOffer* getOutOfMoveSpecialOffer(int now) const;
    [[nodiscard]] std::optional<int> nextChange() const { return m_nextChange; }

    [[nodiscard]] int endOf(const SpecialOffer& offer) const;
    [[nodiscard]] const SpecialOffer* find(std::string_view backOfficeID) const;
    [[nodiscard]] int timesBought(const SpecialOffer& offer) const;
    void bought(const SpecialOffer& offer);

    // Whether the player has seen the offer. `dueAgain`: it is to be shown a second time, since it can be
    // bought again. The player's state holds the time from which this is so.
    enum class Shown { never, once, dueAgain };
    [[nodiscard]] Shown shown(const SpecialOffer& offer, int now) const;
    static std::string WBOfferShown(std::string_view backOfficeID) {
        return "P" + std::string(backOfficeID) + "Shown";
    }

private:
    struct Spent {
        float mean = 0, last = 0, largest = 0;  // the mean is that of the last five payments
        int daysAgo = 0;
    };
    [[nodiscard]] bool paying() const { return m_deposits && !m_deposits->empty(); }
    [[nodiscard]] Spent spent() const;
    [[nodiscard]] bool fitsSegment(const SpecialOffer& offer, bool lastOrLargest) const;
    [[nodiscard]] bool fitsLevel(const SpecialOffer& offer, int level) const;
    [[nodiscard]] bool fitsRegistration(const SpecialOffer& offer) const;

    [[nodiscard]] List getScheduledSpecialOffer() const;
    [[nodiscard]] List unlockedByQuests();
    void endPersonal(int quest);
    // These also begin and end the runs of offers, in the player's state.
    const SpecialOffer* getPersonalSpecialOffer();
    const SpecialOffer* getConversionSpecialOffer();
    const SpecialOffer* getConversionRotationGroupSpecialOffer();
    const SpecialOffer* getStarterPackSpecialOffer();

    void beginEvent();
    enum class Run { on, rests, over };
    Run runOf(const SpecialOffer& offer, WhiteboardPredefinedId start);
    void begin(const SpecialOffer& offer, WhiteboardPredefinedId start);
    void changesAt(int time);

    const std::vector<SpecialOffer>& m_offers;
    Whiteboard& m_player;
    std::optional<std::vector<Deposit>> m_deposits;  // the newest first
    Today m_today;
    List m_standAlone, m_shop;
    std::optional<int> m_nextChange;
    bool m_personalOffersEnded = false;  // since a GLOBAL offer was bought in this run
};
