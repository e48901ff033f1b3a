#include "shop/NewShopWindowHelper.h"

#include "content/BankPrice.h"
#include "data/Digest.h"
#include "purchases/PurchaseService.h"
#include "ui/Canvas.h"
#include "widgets/SmallComponents.h"

NewShopWindowHelper::NewShopWindowHelper(const ShopOpening& from)
    : m_from(from), m_uniqueID(Guid::random().text()) {}

// Begins to note what a page shows. The columns of the second page are numbered on from those of the first.
void NewShopWindowHelper::show(int page, Seconds now) {
    if (page == 1) m_counter = 0;
    m_triggerInt = page;
    m_timeOpened = now;
    m_closedAction = ClosedReason::Closed;
    m_shopWindowTracker.clear();
}

void NewShopWindowHelper::AddBOReportProduct(
    const BankPrice& product, SceneObject& row, std::string type, const PurchaseService& purchases) {
    const bool special = type == "SpecialOffer";
    ProductInNewShopWindow shown{product.reportedId(), ++m_counter, row, std::move(type)};
    if (purchases.happyHour())
        shown.happyHourProductData = {purchases.GetHappyHourGold(product.gold, product.id) - product.gold,
            purchases.GetHappyHourIncreasePercent(product.id)};
    m_shopWindowTracker.push_back(std::move(shown));
    if (!special) return;
    // The special offer stands in the first column, so all other products move on by one.
    for (ProductInNewShopWindow& each : m_shopWindowTracker) ++each.column;
    m_shopWindowTracker.back().column = 1;
}

void NewShopWindowHelper::UpdateExposureTime(Seconds frame) {
    for (ProductInNewShopWindow& each : m_shopWindowTracker) {
        const Canvas* canvas = each.rt ? each.rt->getAbove<Canvas>() : nullptr;
        if (canvas && canvas->camera() && RendererExtensions::IsFullyVisibleFrom(*each.rt, *canvas->camera()))
            each.exposureTime += frame;
    }
}
