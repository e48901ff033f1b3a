/*
 * Fills the cards of two shop pages when they start, and keeps their challenge packs up to date
 * afterwards. The short page takes its packs and gold from the first spending segment that fits
 * the player, while the extended page walks through the bank list until its holders are full. Both
 * put the first special offer in a place of its own. They work through shopLayoutController, which
 * has to be set before start(); without it a page stays as its template is.
 */
#include "shop/ShopPages.h"

#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "offers/SpecialOfferController.h"
#include "shop/ChallengePacks.h"
#include "shop/ShopLayoutController.h"
#include "widgets/ClickButton.h"

namespace {

// Both the index of the holder for the "more offers" card and the number of gold holders before
// it. With 3, gold may use holders 0 to 2, and the card gets the fourth.
constexpr std::size_t m_moreOffersIndex = 3;

}  // namespace

void ShopPage::frame() {
    if (shopLayoutController) shopLayoutController->seen().UpdateExposureTime(scene().clock().frame());
    if (shopLayoutController && shopLayoutController->game().feature<ChallengePacks>()->recreateChallenges())
        showChallenges();
}

void ShopLayoutMiniScroll::start() {
    if (!shopLayoutController) return;  // there is no game when only the template is shown
    ShopLayoutController& shop = *shopLayoutController;
    AssetManager& assets = shop.game().assetManager;
    if (goldHolders.size() > m_moreOffersIndex) {
        const SceneObject* more = assets.instantiate(
            "Assets/Bundles/popup/Shop/BoosterPack02/MoreOffers", goldHolders[m_moreOffersIndex].get());
        if (auto* button = more ? more->getBelow<ClickButton>() : nullptr)
            button->OnClick.connect(*this, [this, button] {
                // Switched off first, so that a second click can't ask for the extended page
                // again.
                button->setInteractable(false);
                shopLayoutController->SwitchToExtended();
            });
    }
    const auto segments = balanceFrom<std::vector<MiniShopSegmentation>>(
        assets.LoadFallbackBalanceAsset("Assets/Bundles/MiniShopSegmentation.json"));
    const float spent = shop.offers().GetMaxDepositAmount();
    for (const MiniShopSegmentation& segment : segments.value_or(std::vector<MiniShopSegmentation>())) {
        // Both ends belong to the segment, and the first match wins because of the break below. If
        // one segment ends at 5 and the next begins at 5, a player who has spent 5 gets the
        // earlier one.
        if (spent < segment.min || spent > segment.max) continue;
        const OfferRules::List offers = shop.offers().getShopSpecialOffers();
        if (!offers.empty()) shop.addSpecialOffer(*offers.front(), *packHolders.front());
        // An offer takes holder 0 and shifts the packs by one, so holder 1 shows packs[0]; without
        // an offer holder 1 shows packs[1]. A holder stays empty when the segment has no pack for
        // it or the bank doesn't know the name.
        for (std::size_t i = offers.empty() ? 0 : 1; i < packHolders.size(); ++i)
            if (const std::size_t pack = offers.empty() ? i : i - 1; pack < segment.packs.size())
                if (const BankPrice* product = shop.productNamed(segment.packs[pack]))
                    shop.addRegularPack(*product, *packHolders[i]);
        // Called for its effect as well as its result: a shown challenge pack occupies holder 2,
        // which leaves 2 places for gold instead of 3.
        const std::size_t golds = m_moreOffersIndex - (showChallenges() ? 1 : 0);
        for (std::size_t i = 0; i < std::min(segment.golds.size(), golds); ++i) {
            const bool alternate = segment.golds[i].find("alternate") != std::string::npos;
            const BankPrice* product = shop.productNamed(alternate ? "gold_0.99" : segment.golds[i]);
            if (product && i < goldHolders.size()) shop.addRegularGold(*product, *goldHolders[i]);
        }
        break;
    }
}

// A challenge pack takes the place of a card with gold.
bool ShopLayoutMiniScroll::showChallenges() {
    auto& packs = *shopLayoutController->game().feature<ChallengePacks>();
    // The pack goes into holder 2, so at least 3 holders are needed.
    if (!packs.Unlocked() || goldHolders.size() < m_moreOffersIndex) return false;
    // Without a suggestion the first key is shown. The callback runs this method again, and so
    // fills the same holder with what is suggested by then.
    packs.show(packs.suggested().value_or(ChallengePacks::keys[0]), *goldHolders[m_moreOffersIndex - 1],
        *this, [this] { showChallenges(); });
    return true;
}

void ShopLayoutExtendedScroll::start() {
    if (!shopLayoutController) return;  // there is no game when only the template is shown
    ShopLayoutController& shop = *shopLayoutController;
    // Each counter is the next free holder of its kind. The order of the bank list decides who
    // gets a place, and products beyond the last holder are left out.
    std::size_t packs = 0, golds = 0;
    for (const BankPrice& product : shop.bankList()) {
        if (product.id.starts_with("bank_pack_") && packs < packHolders.size())
            shop.addRegularPack(product, *packHolders[packs++]);
        if (product.id.starts_with("gold_") && golds < goldHolders.size())
            shop.addRegularGold(product, *goldHolders[golds++]);
    }
    const OfferRules::List offers = shop.offers().getShopSpecialOffers();
    if (specHolder) specHolder->setActive(!offers.empty());
    if (specHolder && !offers.empty()) shop.addSpecialOffer(*offers.front(), *specHolder);
    showChallenges();
}

bool ShopLayoutExtendedScroll::showChallenges() {
    auto& packs = *shopLayoutController->game().feature<ChallengePacks>();
    // The parent of the first holder is shown or hidden with the packs. The template needs at
    // least one holder here, since at(0) throws on an empty list.
    chelHolders.at(0)->parent()->setActive(packs.Unlocked());
    for (std::size_t i = 0; i < std::min(chelHolders.size(), std::size(ChallengePacks::keys)); ++i)
        packs.show(ChallengePacks::keys[i], *chelHolders[i], *this, [this] { showChallenges(); });
    return packs.Unlocked();
}
