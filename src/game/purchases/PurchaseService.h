#pragma once

#include "Feature.h"
#include "content/SpecialOffer.h"
#include "net/protocol/ReportRecords.h"
#include "net/protocol/SessionRecords.h"
#include "platform/StorePurchasing.h"
#include "purchases/OrderNotes.h"
#include "time/Tweens.h"

#include <list>

// Sells things for money: in-app purchases. The store says what was paid, and the game server checks it. Then
// the player gets the goods: exactly once, even if the game is killed in between.
//
// An order is written into the player's state as open just before the server is asked about it, and as paid
// in the very save that holds its goods. Only then the store is told that all is done. Until it has heard
// that, it tells of the purchase at each start; so a paid order stays known for as long as the store might
// tell of it again.
//
// While the server doesn't answer, it is asked again now and then. If it has counted an order before, the
// goods are paid out only if its answer got lost, or if the order was placed here. Otherwise they have
// arrived on another device.
//
// What arrives is what the player saw when he ordered it. The list of products may have changed
// meanwhile, or not name the product any more.
class PurchaseService : public Feature {
public:
    explicit PurchaseService(Heart& game);
    void begin() override;

    [[nodiscard]] bool IsInitialized() const { return m_initialized; }
    void InitializeNew();
    Event<> Initialized, InitializedFailed;

    // Whether there are a store and a server that would judge the purchase.
    [[nodiscard]] bool canBuy() const;
    void BuyProduct(const std::string& id);  // sells the product as it is listed
    void BuyProduct(const BankPrice& shown);
    void BuySpecialOffer(const SpecialOffer& offer);
    // Raised when the goods are given. What listeners change is saved together with them.
    Event<const BankPrice&> Granted;
    Event<const BankPrice&> Purchased;  // the goods are saved
    // Returns the goods that have arrived and haven't been shown yet, for the caller to show. If no
    // shop window does so, this service shows them.
    [[nodiscard]] Purse::Amounts takeArrived() { return std::exchange(m_arrived, {}); }
    // For the statistics: the player is about to pay (`OnCheckout`), and has paid (`OnTransaction`).
    // Listeners don't get the receipt.
    struct Transaction {
        const StoreProduct& product;
        const BankPrice& sold;
        std::string orderId, internalId;  // the purchase's names at the store and at the server
        int number = 0;                   // how many purchases the player has made
    };
    Event<const BankPrice&> OnCheckout;
    Event<const Transaction&> OnTransaction;
    // The product is null if the purchase failed before the store was asked.
    Event<const StoreProduct*, PurchaseFailureReason> PurchaseFailed;
    // What to tell a player whose purchase has failed.
    [[nodiscard]] static std::string_view textOf(PurchaseFailureReason reason);

    // Writes what a product costs into a part of `row`. The store's own price replaces the one of our list as
    // soon as it is known: it may come while the player looks.
    void showPrice(const SceneObject& row, std::string_view part, const std::string& id, float listed);
    [[nodiscard]] static BankPrice convertOfferToBankPrice(const SpecialOffer& offer);

    [[nodiscard]] int GetHappyHourGold(int gold, std::string_view product) const;
    [[nodiscard]] int GetHappyHourIncreasePercent(std::string_view product) const;
    [[nodiscard]] int greatestHappyHourPercent() const;
    Event<> OnHappyHourExtras;  // the server has sent the extra gold of happy hours
    // Whether a happy hour runs; set by SpecialOfferController.
    std::function<bool()> happyHour = [] { return false; };

    // The name of a purchase, at the server and in the player's state.
    [[nodiscard]] static std::string OrderId(const std::string& transactionId, std::string_view receipt);

private:
    // What the player's state holds for an order. Any other number means that the goods were given. It is the
    // time, in seconds, when the store last told of the order.
    enum Entry { unknown, open, refused = 3 };
    static bool isSettled(int entry) { return entry != unknown && entry != open && entry != refused; }
    struct Purchase {
        StoreProduct product;
        BankPrice productDesc;
        std::string orderId;
        int entryBefore = unknown;  // `open` if an earlier report to the server got no answer
        bool placedHere = false, isOnDisk = false;
        bool isLate = false;  // the player was told that the purchase comes later
        // From `toBeReported` to `reported` it needs a save. A report waits for others, and for the player's
        // consent, before it leaves.
        enum { toBeReported, reportWaits, reported, toBeConfirmed } stage = toBeReported;
    };
    static constexpr const char *anyOrder = "ORDER_", *anyLater = "PAID_LATER_";
    static std::string keyOf(const std::string& orderId) { return anyOrder + orderId; }
    // The key of the time when the store last said that an offer's payment is on its way. Until the
    // goods come, or that takes too long, the offer can't be ordered again.
    static std::string laterOf(const std::string& offer) { return anyLater + offer; }
    void endWait(const std::string& product);
    [[nodiscard]] int happyHourBonus(const BankPrice& product) const;

    [[nodiscard]] std::string GetLocalisedProduct(const std::string& id, std::string_view fallback) const;
    void loadProductsFromFile();
    void readLocalisedPricesFromfile();
    void saveLocalisedPricesToFile();
    void processPurchase(const StoreProduct& product);
    void noteFailure(const StoreProduct& product, PurchaseFailureReason reason);
    [[nodiscard]] const BankPrice* findListed(const std::string& id, std::string offer = {}) const;
    [[nodiscard]] BankPrice findProduct(const StoreProduct& product, const BankPrice& ordered) const;
    void settle(const std::string& orderId);
    void forgetOldOrders();
    void onSaved();
    [[nodiscard]] bool reachesDisk();
    void report(Purchase& purchase);
    [[nodiscard]] bool noteReport(const Protocol::RequestReportTransaction& request);
    void comesLater(Purchase& purchase);
    void waitFor(const std::string& order);
    void showArrived();
    [[nodiscard]] std::list<Purchase>::iterator inProgress(const Protocol::Text& order);
    void OnPurchaseReportComplete(const Protocol::ReplyReportTransaction& reply);
    void OnPurchaseReportFailed(const Protocol::RequestReportTransaction& request);
    void grant(Purchase& purchase);
    void onPurcaseFailure(const StoreProduct* product, PurchaseFailureReason reason);
    [[nodiscard]] StorePurchasing& store() const;
    [[nodiscard]] const Protocol::HappyHourExtra* extraOf(std::string_view product) const;

    Heart& m_game;
    OrderNotes m_notes{m_game.whiteboard};
    bool m_initialized = false, m_initialising = false;
    std::vector<BankPrice> m_products;
    // The waits for products that were ordered in this run and that the store hasn't answered yet. After a
    // while the player may go on playing; if the sale succeeds later, the goods still arrive.
    std::map<std::string, TweenId> m_unanswered;
    // Purchases that the store has told of and that aren't confirmed to it yet.
    std::list<Purchase> m_purchases;
    bool m_notesReport = false;  // until the save that a leaving report needs
    Purse::Amounts m_arrived;
    bool m_playerIsHere = false;  // he has reached the island, so goods can be shown to him
    std::map<std::string, std::string> m_storedLocalisedPrices;
    std::string m_purchaseSpecialOfferBackOfficeID;
    std::vector<Protocol::HappyHourExtra> m_happyHourExtras;
};
