#pragma once

#include "popups/ShopOpening.h"
#include "scene/SceneObject.h"

#include <optional>
#include <string>
#include <vector>

class PurchaseService;
struct BankPrice;

// What the shop showed from its opening to its end, or to its next page: which products, in which
// order, and how long each could be seen whole.
class NewShopWindowHelper {
public:
    enum class ClosedReason { Closed = 1, Purchased, PressedMore };
    struct HappyHourProductData {
        int extraGoldAmount = 0, extraPercentage = 0;
    };
    struct ProductInNewShopWindow {
        std::string offerId;
        int column = 0;  // 1 is the leftmost
        Ref<SceneObject> rt;
        std::string offer_type;
        Seconds exposureTime = 0;
        std::optional<HappyHourProductData> happyHourProductData = {};
    };

    explicit NewShopWindowHelper(const ShopOpening& from);

    void show(int page, Seconds now);  // to be called when page 1 or 2 appears
    void AddBOReportProduct(
        const BankPrice& product, SceneObject& row, std::string type, const PurchaseService& purchases);
    void UpdateExposureTime(Seconds frame);

    const ShopOpening m_from;
    const std::string m_uniqueID;
    ClosedReason m_closedAction = ClosedReason::Closed;
    int m_triggerInt = 0;  // the page
    Seconds m_timeOpened = 0;
    std::vector<ProductInNewShopWindow> m_shopWindowTracker;

private:
    int m_counter = 0;  // column of the last product so far
};
