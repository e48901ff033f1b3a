#pragma once

#include "Feature.h"
#include "offers/OfferRules.h"
#include "offers/OutOfMoveOfferPopup.h"
#include "offers/StandAloneOfferPopup.h"
#include "popups/OwnedPopup.h"

#include <map>

namespace Protocol {
struct ReplyDeposits;
}

class GameEventsManager;
class NotificationsManager;
class ShelfButton;

// Finds out which special offers the player may buy, again whenever something changes. The first one shows
// on a button of the island's display, and new ones open by themselves, once. Offers for players who
// haven't bought anything yet are in the shop, and one waits for players whose moves and gold have run out.
class SpecialOfferController : public Feature {
public:
    explicit SpecialOfferController(Heart& game);
    void begin() override;

    void checkOffer(bool levelChanged = false);
    [[nodiscard]] OfferRules::List getShopSpecialOffers() const;
    [[nodiscard]] float GetMaxDepositAmount() const { return m_rules.GetMaxDepositAmount(); }
    [[nodiscard]] bool happyHour() const;
    [[nodiscard]] int endOf(const SpecialOffer& offer) const { return m_rules.endOf(offer); }
    void seenInShop(const SpecialOffer& offer);

    // For the statistics: the offers that a popup has shown. Raised when one of them is bought, and when the
    // popup closes.
    struct Seen {
        std::vector<std::string> backOfficeIDs;
        Seconds shownFor = 0;
        bool bought = false;
        bool outOfGold = false;  // offered to a player who needs more moves
    };
    Event<const Seen&> OnSeen;
    Event<SceneObject&> OnPopup;  // a popup with offers has opened, other than the shop
    // Whether the last popup with offers opened by itself.
    [[nodiscard]] bool openedByItself() const { return m_openedBy == OpenedBy::itself; }

    void shopOpened();

private:
    [[nodiscard]] bool canSell() const;
    void takeDeposits(const Protocol::ReplyDeposits& reply);
    // The shop's button has a mark until the player has been there, and again on the next morning.
    [[nodiscard]] bool shopButtonGlints() const;
    void markShopButton() const;
    void createButtons();
    void setSpecialOfferButton(const SpecialOffer* offer);
    // What is to open by itself: the popup, if an offer is new or due again, or the shop, when the
    // player comes from a level.
    enum class Due { nothing, popup, shop };
    [[nodiscard]] bool opensByItself(const SpecialOffer& offer) const;
    [[nodiscard]] bool somethingIsNewInTheShop() const;
    enum class OpenedBy { thePlayer, itself };
    void open(OpenedBy who);
    void offerGold(SceneObject& outOfMoves);
    void planReminder(NotificationsManager& plan);
    void resetReminders() const;
    void completeEvent(EventType type);
    void granted(const BankPrice& product);

    Heart& m_game;
    GameEventsManager* m_events = nullptr;
    OfferRules m_rules;
    OwnedPopup m_popup;
    std::unique_ptr<OutOfMoveOfferPopup> m_lowOnGold;
    std::map<std::string, ShelfButton*, std::less<>> m_buttons;
    int m_wakeUp = -1;
    bool m_depositsKnown = false;
    // Whether an offer was shown in this run. After that, only offers of quests open by themselves.
    bool m_served = false;
    // The first offer on sale when the popup opened last. It doesn't open the popup again.
    std::string m_asked;
    Due m_due = Due::nothing;     // opens once the island is at rest
    bool m_levelChanged = false;  // whether the level has changed since the island was last seen
    OpenedBy m_openedBy = OpenedBy::thePlayer;
};
