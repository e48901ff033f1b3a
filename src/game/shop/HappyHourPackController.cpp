#include "shop/HappyHourPackController.h"

#include "purchases/PurchaseService.h"
#include "text/Text.h"
#include "ui/Text.h"
#include "widgets/Goods.h"
#include "widgets/Parts.h"

namespace {

constexpr std::pair<std::string_view, std::string_view> ribbons[] = {{"Sale", "redRibbonSale"},
    {"Most Popular", "redRibbonValuePopular"}, {"Best Value", "redRibbonBestValue"}};

void write(const Ref<SceneObject>& object, std::string text) {
    if (Text* shown = object ? object->get<Text>() : nullptr) shown->setText(std::move(text));
}

}  // namespace

void HappyHourPackController::SetBankProduct(BankPrice product) {
    m_bankProduct = std::move(product);
    setActivity();
}

void HappyHourPackController::frame() {
    const Heart* game = Heart::of(scene());
    if (game && game->feature<PurchaseService>()->happyHour() != m_happyHour) setActivity();
}

void HappyHourPackController::setActivity() {
    const auto& shop = *Heart::of(scene())->feature<PurchaseService>();
    m_happyHour = shop.happyHour();
    const int percent = shop.GetHappyHourIncreasePercent(m_bankProduct.id);
    const bool active = shop.happyHour() && percent > 0;
    for (const Ref<SceneObject>& each : EnableOnActive)
        if (each) each->setActive(active);
    for (const Ref<SceneObject>& each : DisableOnActive)
        if (each) each->setActive(!active);
    if (active) {
        write(RegularGoldText, withThousands(m_bankProduct.gold));
        write(IncreasedGoldText, withThousands(shop.GetHappyHourGold(m_bankProduct.gold, m_bankProduct.id)));
        write(IncreasePercentText, fmt::format("+{}%", percent));
        return;
    }
    for (const auto& [word, ribbon] : ribbons) {
        if (m_bankProduct.lable.find(word) == std::string::npos) continue;
        return showPart(object(), ribbon);
    }
}
