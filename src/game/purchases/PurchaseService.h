#pragma once

#include "Feature.h"
#include "content/SpecialOffer.h"
#include "net/protocol/ReportRecords.h"
#include "net/protocol/SessionRecords.h"
#include "platform/StorePurchasing.h"
#include "time/Tweens.h"

#include <list>

// What is bought with money. The store says what was paid, the game server whether that is true, and then the goods arrive:
// once, wherever the game is cut off in between.
//
// An order is written into the player's state as open before the server is asked about it, and as paid in the very save
// that holds its goods; only then the store hears that all is done. Until that it tells of the purchase at each start, and it may
// not have heard: so what is paid stays known for as long as the store might tell of it again. While the server says nothing, it
// is asked again now and then. What it has counted before is paid out where the answer to that got lost, and for an order that
// was placed here; any other one has had its goods on another device.
//
// What arrives is what the player saw when he ordered it. Its list may have changed meanwhile, or know nothing of it any more.
class PurchaseService : public Feature {
public:
    explicit PurchaseService(Heart& game);
    void begin() override;

    [[nodiscard]] bool IsInitialized() const { return m_initialized; }
    void InitializeNew();
    Event<> Initialized, InitializedFailed;

    // Whether there are a store and a server that would judge the purchase.
    [[nodiscard]] bool canBuy() const;
    void BuyProduct(const std::string& id);  // as it is listed
    void BuyProduct(const BankPrice& shown);
    void BuySpecialOffer(const SpecialOffer& offer);
    Event<const BankPrice&> Granted;    // within the save that holds its goods, for whoever keeps books of it
    Event<const BankPrice&> Purchased;  // all is saved
    // What has come and nobody has seen yet, for whoever shows it now. What no seller shows flies by itself.
    [[nodiscard]] Purse::Amounts takeArrived() { return std::exchange(m_arrived, {}); }
    // For the statistics: the player is about to pay, and has paid. The receipt is nobody else's affair.
    struct Transaction {
        const StoreProduct& product;
        const BankPrice& sold;
        std::string orderId, internalId;  // by the store and by the server
        int number = 0;                   // of this player's purchases
    };
    Event<const BankPrice&> OnCheckout;
    Event<const Transaction&> OnTransaction;
    // None when it didn't get as far as a product.
    Event<const StoreProduct*, PurchaseFailureReason> PurchaseFailed;
    // For who began that purchase.
    [[nodiscard]] static std::string_view textOf(PurchaseFailureReason reason);

    [[nodiscard]] std::string GetLocalisedProduct(const std::string& id, std::string_view fallback) const;
    [[nodiscard]] static BankPrice convertOfferToBankPrice(const SpecialOffer& offer);

    [[nodiscard]] int GetHappyHourGold(int gold, std::string_view product) const;
    [[nodiscard]] int GetHappyHourIncreasePercent(std::string_view product) const;
    [[nodiscard]] int greatestHappyHourPercent() const;
    Event<> OnHappyHourExtras;                               // the server has told them
    std::function<bool()> happyHour = [] { return false; };  // that event says so

    // How the server and we call a purchase.
    [[nodiscard]] static std::string OrderId(const std::string& transactionId, std::string_view receipt);

private:
    // What stands under an order's key in the player's state. Any other number: its goods are there, and the store told of it
    // last in that second.
    enum Entry { unknown, open, refused = 3 };
    static bool isSettled(int entry) { return entry != unknown && entry != open && entry != refused; }
    struct Purchase {
        StoreProduct product;
        BankPrice productDesc;
        std::string orderId;
        bool reportedBefore = false;  // the answer was never heard
        bool placedHere = false;
        bool isLate = false;  // the player knows
        enum { toBeNoted, reported, toBeConfirmed } stage = toBeNoted;
    };
    static constexpr const char *anyOrder = "ORDER_", *anyPromise = "HAPPY_HOUR_GOLD_",
                                *anyRequest = "ASKED_STORE_FOR_", *anyLater = "PAID_LATER_",
                                *anyGoods = "GOODS_OF_";
    static std::string keyOf(const std::string& orderId) { return anyOrder + orderId; }
    // The extra gold that was promised when it was last asked for: the happy hour may be over when the goods arrive.
    static std::string promiseOf(const std::string& product) { return anyPromise + product; }
    // Before the name of each good that the player saw when he ordered it last.
    static std::string goodsOf(const std::string& product) { return anyGoods + product + ":"; }
    // How often the store was asked for it and hasn't answered yet, perhaps because the program was ended.
    static std::string requestsOf(const std::string& product) { return anyRequest + product; }
    // When the store said last that an offer's payment is on its way. Until its goods come, or that takes too long, it isn't
    // ordered again.
    static std::string laterOf(const std::string& offer) { return anyLater + offer; }
    [[nodiscard]] bool endRequest(const std::string& product);  // false: there was none
    void storeAnswers(const std::string& product);
    void noteGoods(const BankPrice& ordered);
    [[nodiscard]] std::vector<BankPrice::Payout> notedGoods(const std::string& product) const;
    void forgetGoods(const std::string& product);  // unless another order for it is on its way
    [[nodiscard]] int happyHourBonus(const BankPrice& product) const;

    void loadProductsFromFile();
    void readLocalisedPricesFromfile();
    void saveLocalisedPricesToFile();
    void processPurchase(const StoreProduct& product);
    [[nodiscard]] const BankPrice* findListed(const std::string& id) const;
    [[nodiscard]] BankPrice findProduct(const StoreProduct& product) const;
    void settle(const std::string& orderId);
    void forgetOldOrders();
    void onSaved();
    void report(Purchase& purchase);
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
    bool m_initialized = false, m_initialising = false;
    std::vector<BankPrice> m_products;
    // Products for which the store was asked in this run, without a word from it so far. After a while whoever waits for it may
    // go on playing; what is sold later still arrives.
    std::map<std::string, TweenId> m_unanswered;
    std::list<Purchase> m_purchases;  // from the store's word to the confirmation
    Purse::Amounts m_arrived;
    bool m_playerIsHere = false;  // and not on the first screen any more
    std::map<std::string, std::string> m_storedLocalisedPrices;
    std::string m_purchaseSpecialOfferBackOfficeID;
    std::vector<Protocol::HappyHourExtra> m_happyHourExtras;
};
