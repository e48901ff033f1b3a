#pragma once

#include "offers/SpecialOfferController.h"
#include "purchases/PurchaseService.h"
#include "reports/BOReports.h"

class NewShopWindowHelper;

// Reports what the shop and its offers showed, what the player wanted to buy, and what he has paid for
// and got.
class ShopReports : public ReportFamily {
public:
    explicit ShopReports(BOReports& reports) : ReportFamily(reports) {}
    void begin(Heart& game);

private:
    void ReportBankWindow(const NewShopWindowHelper& window);
    void ReportBankWindowPromotionEvent(const SpecialOfferController::Seen& seen);
    void ReportSendTransaction(const BankPrice& product);
    void ReportTransactionResult(const PurchaseService::Transaction& purchase);
    void ReportPack(const Purse::Amounts& moved, const MoveReason& reason);
    // An id that is the same in all reports that belong together: that of the open shop, or of the
    // offer on the screen.
    [[nodiscard]] std::string visit() const;
};
