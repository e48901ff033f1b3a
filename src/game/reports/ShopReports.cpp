#include "reports/ShopReports.h"

#include "Engine.h"
#include "LevelMoments.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "player/Good.h"
#include "player/Reasons.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ShopIds.h"
#include "reports/BOClient.h"
#include "shop/ShopManager.h"

#include <cmath>

namespace {

int roundedSeconds(Seconds time) { return static_cast<int>(std::nearbyint(time)); }

Json complexProduct(int action, int count, const std::string& id, int place, std::string_view attribute) {
    return {{"product_action_id", action}, {"product_count", count}, {"product_id", id},
        {"product_name", std::to_string(place)}, {"product_attribute", attribute}, {"attribute_value2", 0},
        {"bonus_fill_factor", 0.0}, {"attribute_value1", 0}};
}

}  // namespace

void ShopReports::begin(Heart& game) {
    game.feature<ShopManager>()->OnWindowSeen.connect(this, &ShopReports::ReportBankWindow);
    game.feature<SpecialOfferController>()->OnSeen.connect(
        this, &ShopReports::ReportBankWindowPromotionEvent);
    PurchaseService& purchases = *game.feature<PurchaseService>();
    purchases.OnCheckout.connect(this, &ShopReports::ReportSendTransaction);
    purchases.OnTransaction.connect(this, &ShopReports::ReportTransactionResult);
    game.purse.OnMove.connect(this, &ShopReports::ReportPack);
    game.feature<SpecialOfferController>()->OnPopup.connect(&m_reports, &BOReports::SetPopupOpen);
    game.levelMoments.popupOpened.connect(*this, [this](LevelPopup popup, SceneObject& root) {
        if (popup == LevelPopup::outOfMoves) m_reports.SetPopupOpen(root);
    });
}

std::string ShopReports::visit() const {
    const NewShopWindowHelper* window = game().feature<ShopManager>()->window();
    return window ? window->m_uniqueID : m_reports.getSessionID();
}

// ---- Seen ---------------------------------------------------------------------------------------

void ShopReports::ReportBankWindow(const NewShopWindowHelper& window) {
    if (!m_reports.client().hasServer()) return;  // without a server there is no catalogue
    constexpr Seconds seen = 2;
    const bool scrolls = window.m_triggerInt == 2;  // only page 2 scrolls; page 1 fits on the screen
    Json shown = Json::array(), happyHour = Json::array();
    for (const NewShopWindowHelper::ProductInNewShopWindow& each : window.m_shopWindowTracker) {
        if (!m_reports.storeProduct(each.offerId)) {
            const std::string text = fmt::format(
                "NewShopWindow: {} not in m_allProducts!!, after position {}", each.offerId, shown.size());
            logWarning("{}", text);
            game().engine.crashes.reportException(text);
        }
        shown.push_back(complexProduct(scrolls ? each.exposureTime > seen : -1,
            scrolls ? static_cast<int>(each.exposureTime) : -1, each.offerId, each.column, each.offer_type));
        if (each.happyHourProductData)
            happyHour.push_back({{"attribute_id", each.offerId},
                {"attribute_name", std::to_string(each.happyHourProductData->extraGoldAmount)},
                {"attribute_value", each.happyHourProductData->extraPercentage}});
    }
    m_reports.report(BOKind::BONewShop,
        {{action_id, static_cast<int>(window.m_closedAction)},
            {player_location, enumName(window.m_from.location)},
            {trigger_type, window.m_triggerInt != 0 ? std::to_string(window.m_triggerInt)
                                                    : std::string(enumName(window.m_from.trigger))},
            {attribute_value1, game().feature<SpecialOfferController>()->happyHour() ? 1 : 0},
            {complex_product_01, shown}, {complex_attribute_05, happyHour.empty() ? Json() : happyHour},
            {attribute_name4, window.m_uniqueID},
            {attribute_value3, roundedSeconds(game().engine.clock.real() - window.m_timeOpened)},
            {promotion_id, game().whiteboard.valueOf(GLOBAL_SPECIAL_OFFER_START)},
            {segment_group_id, m_reports.getBOSegmentGroupID()}});
}

void ShopReports::ReportBankWindowPromotionEvent(const SpecialOfferController::Seen& seen) {
    if (seen.backOfficeIDs.empty() || seen.backOfficeIDs.front().empty()) return;
    Json offers = Json::array();
    for (const std::string& each : seen.backOfficeIDs)
        offers.push_back(complexProduct(
            -1, -1, each, static_cast<int>(offers.size()) + 1, seen.outOfGold ? "out of gold" : "-1"));
    BOBaseEvent event(
        seen.outOfGold ? BOKind::BOBankWindowPromotionEvent : BOKind::BOBankWindowPromotionEventPopup);
    if (!seen.outOfGold)
        event.set(attribute_value2, game().feature<SpecialOfferController>()->openedByItself() ? 1 : 0);
    m_reports.report(std::move(event),
        {{action_id, seen.bought ? 2 : 1}, {player_location, "meta"},
            {trigger_type, seen.outOfGold ? "4" : "3"}, {promotion_id, 0},
            {segment_group_id, m_reports.getBOSegmentGroupID()}, {attribute_name4, m_reports.getSessionID()},
            {attribute_value3, roundedSeconds(seen.shownFor)}, {complex_product_01, offers},
            {attribute_name2, std::to_string(game().assetManager.specialOffers.versionInUse())}});
}

// ---- Bought -------------------------------------------------------------------------------------

void ShopReports::ReportSendTransaction(const BankPrice& product) {
    const NewShopWindowHelper* window = game().feature<ShopManager>()->window();
    m_reports.report(BOKind::BOSendTransaction,
        {{offer_id, product.reportedId()}, {complex_attribute_02, m_reports.getCurrentEventsList()},
            {attribute_name4, window ? Json(window->m_uniqueID) : Json()}});
}

void ShopReports::ReportTransactionResult(const PurchaseService::Transaction& purchase) {
    if (!m_reports.client().hasServer()) return;  // without a server there is no catalogue
    const BankPrice& sold = purchase.sold;
    const std::string* known = m_reports.storeProduct(sold.reportedId());
    if (!known) {
        const std::string text =
            fmt::format("Product With offer_id {} does not exist in m_allProducts!! ", sold.reportedId());
        logError("{}", text);
        game().engine.crashes.log(text);
        game().engine.crashes.reportException("Missing offer:");
    }
    const std::string reference = visit();
    m_reports.report(BOKind::BOTransactionResult,
        {{external_transaction_id, purchase.orderId}, {internal_transaction_id, purchase.internalId},
            {transaction_status_id, 1}, {transaction_source_id, 0}, {deposit_amount, purchase.product.price},
            {deposit_currency, purchase.product.currency}, {offer_id, sold.reportedId()},
            {attribute_name2, std::to_string(game().assetManager.specialOffers.versionInUse())},
            {attribute_value6, known ? Json(*known) : Json()}, {receive_amount_1, sold.gold},
            {bonus_amount_1, sold.goldBonus}, {deposit_index, purchase.number},
            {bonus_amount_2, game().feature<PurchaseService>()->GetHappyHourIncreasePercent(sold.id)},
            {attribute_value1, sold.happyHourPurchase ? 1 : 0},
            {complex_attribute_02, m_reports.getCurrentEventsList()}, {attribute_name4, reference},
            {payment_provider_id, m_reports.networkId()}});
    const auto arrived = sold.goods();
    for (const Good* good : goodsInOrder(&Good::Places::told)) {
        const auto found = arrived.find(good->id);
        if (found == arrived.end() || found->second <= 0) continue;
        m_reports.report(BOKind::BOProductMovementDeposit,
            {{movement_source_type_id, 5}, {movement_source_type_name, "Store"},
                {product_action_id, static_cast<int>(ActionId::Deposit)}, {product_count, found->second},
                {product_id, good->product}, {package_id, purchase.internalId},
                {level_version, m_reports.levelVersion()}, {attribute_name4, reference},
                {offer_id, sold.reportedId()}, {payment_amount_1, 0},
                {payment_product_id_1, BOProduct::Coins}});
    }
}

// Reports packs of boosters, for gold or for the points of challenges. What is in a pack for gold is told by
// the names of the player's values.
void ShopReports::ReportPack(const Purse::Amounts& moved, const MoveReason& reason) {
    if (!reason.product.empty() || reason.package.empty() || reason.why.action == ActionId::Deposit) return;
    const auto found = moved.find(CHALLENGE_POINTS);
    const int points = found == moved.end() ? 0 : -found->second;
    BOReports::Values paid = {
        {movement_source_type_id, 5}, {movement_source_type_name, "Store"}, {payment_amount_1, reason.price}};
    if (points > 0)
        paid = {{movement_source_type_id, 1}, {movement_source_type_name, "Game levels"},
            {payment_amount_1, 0}, {payment_amount_13, points},
            {payment_product_id_13, BOProduct::ChallengePoints}, {resource13_id, BOProduct::ChallengePoints},
            {resource_amount_13, game().whiteboard.valueOf(CHALLENGE_POINTS) + points}};
    const std::string reference = visit();
    for (const auto& [good, amount] : moved) {
        if (amount <= 0) continue;
        BOBaseEvent event(BOKind::BOProductMovementDeposit);
        event.set({{product_action_id, static_cast<int>(reason.why.action)}, {product_count, amount},
            {product_id, points > 0 ? BOReports::WbIdToProductId(good) : std::string(enumName(good))},
            {package_id, ""}, {offer_id, reason.package}, {level_version, m_reports.levelVersion()},
            {attribute_name4, reference}, {payment_product_id_1, BOProduct::Coins}});
        m_reports.report(std::move(event), paid);
    }
}
