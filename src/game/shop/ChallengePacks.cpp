#include "shop/ChallengePacks.h"

#include "Engine.h"
#include "LevelMoments.h"
#include "content/AssetManager.h"
#include "events/GameEventsManager.h"
#include "player/MonotonicTimer.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ShopIds.h"
#include "shop/ShopManager.h"
#include "ui/Canvas.h"
#include "widgets/ClickButton.h"
#include "widgets/Goods.h"
#include "widgets/LTAnimation.h"
#include "widgets/Parts.h"

#include <random>

namespace {

constexpr std::string_view folder = "Assets/Bundles/popup/Shop/BoosterPack02/";

}  // namespace

ChallengePacks::ChallengePacks(Heart& game) : m_game(game) {
    m_packs = game.feature<GameEventsManager>()->balance().boosterPacksData.ChallengePacks;
    game.levelMoments.popupOpened.connect(*this, [this](LevelPopup which, SceneObject& popup) {
        if (which == LevelPopup::beforeLevel) offerBeforeLevel(popup);
    });
}

bool ChallengePacks::recreateChallenges() {
    if (!Unlocked()) return false;
    const WhiteboardEntry ends = m_game.whiteboard.GetData(BOOSTER_PACKS_TIME);
    if (!m_game.clock.dayIsOver(ends->Value()) || m_packs.size() < std::size(keys)) return false;
    std::minstd_rand chance(static_cast<unsigned>(m_game.clock.GetCurrentDateTime()));
    const auto count = static_cast<int>(m_packs.size());
    const bool lesson = FirstTime();
    const int first = lesson ? 0 : static_cast<int>(chance()) % count,
              apart = lesson ? std::min(5, count - 1) : 1 + static_cast<int>(chance()) % (count - 1);
    m_game.whiteboard.GetData(keys[0])->SetValue(first);
    m_game.whiteboard.GetData(keys[1])->SetValue((first + apart) % count);
    ends->SetValue(m_game.clock.midnight());
    m_game.SaveWhiteboardData();
    return true;
}

const ChallengePacks::ChallengePack* ChallengePacks::packOf(WhiteboardPredefinedId key) const {
    const auto place = static_cast<std::size_t>(m_game.whiteboard.valueOf(key));
    return Unlocked() && place < m_packs.size() ? &m_packs[place] : nullptr;
}

std::optional<WhiteboardPredefinedId> ChallengePacks::suggested() {
    recreateChallenges();
    const int points = m_game.whiteboard.valueOf(CHALLENGE_POINTS);
    std::optional<WhiteboardPredefinedId> best;
    for (const WhiteboardPredefinedId key : keys) {
        const ChallengePack* pack = packOf(key);
        if (!pack) continue;
        const int known = best ? packOf(*best)->ChallengePoints : 0, price = pack->ChallengePoints;
        const bool dearer = price > known && price <= points, cheaper = price < known && known > points;
        if (!best || dearer || cheaper) best = key;
    }
    return best;
}

bool ChallengePacks::payable() const {
    const int points = m_game.whiteboard.valueOf(CHALLENGE_POINTS);
    return std::ranges::any_of(keys, [&](WhiteboardPredefinedId key) {
        const ChallengePack* pack = packOf(key);
        return pack && pack->ChallengePoints <= points;
    });
}

bool ChallengePacks::buy(WhiteboardPredefinedId key, const Reason& why) {
    const ChallengePack* pack = packOf(key);
    if (!pack) return false;
    Purse::Amounts moved = pack->Boosters.rewards;
    moved[CHALLENGE_POINTS] -= pack->ChallengePoints;
    {
        const OneSave together(m_game.purse);
        if (!m_game.purse.move(moved, {.why = why, .package = pack->Boosters.offerBackofficeId}))
            return false;
        m_game.whiteboard.GetData(key)->SetValue(-1);
    }
    Goods::fly(m_game.assetManager, pack->Boosters.rewards);
    OnBought();
    return true;
}

void ChallengePacks::explain() {
    const SceneObject* guide =
        m_guide.ask(m_game.assetManager, "Assets/Bundles/popup/Challenges/ChallengeGuide2",
            {{"ButtonQuests",
                 [this] {
                     m_game.feature<ShopManager>()->HideLayout();
                     m_game.hud.press("ButtonQuest");
                 }},
                {"ButtonClose"}});
    if (SceneObject* quests = guide ? guide->findBelow("ButtonQuests") : nullptr)
        quests->setActive(m_game.Mode() == GameMode::Metagame);
}

void ChallengePacks::flyPoints(SceneObject& counter, SceneObject& target) const {
    constexpr Seconds heard = 0.6;
    SceneObject* icon = m_game.assetManager.instantiate(fmt::format("{}challengeIcon_fly", folder), &counter);
    auto* const flight = icon ? icon->get<LTAnimation>() : nullptr;
    if (!flight) return;
    flight->target = target;
    icon->destroyAfter(flight->duration + heard);
}

void ChallengePacks::show(WhiteboardPredefinedId key, SceneObject& parent, const Tracked& owner,
    std::function<void()> changed, const Reason& why) {
    if (!Unlocked()) return;
    while (!parent.children().empty()) parent.children().front()->destroy();
    recreateChallenges();
    const ChallengePack* pack = packOf(key);
    const SceneObject* card = m_game.assetManager.instantiate(
        fmt::format("{}{}", folder, pack ? "Challenge" : "ChallengePurchase"), &parent);
    if (!card || !pack) return;
    Goods::show(m_game.assetManager, pack->Boosters.rewards, card->need("boosterHolder"), Goods::Look::line);
    writePart(*card, "TextAmount", std::to_string(pack->ChallengePoints));
    const Canvas* const popup = parent.getAbove<Canvas>();
    const Ref<SceneObject> counter = popup ? popup->object().findBelow("ButtonChallenge") : nullptr;
    if (counter) counter->setActive(true);
    const Ref<SceneObject> button = card->need("ButtonRefill");
    OnShown(*button);
    button->need<ClickButton>().OnClick.connect(
        owner, [this, key, pack, counter, button, &owner, &why, changed = std::move(changed)] {
            constexpr Seconds taken = 2.7;              // by then all boosters have reached their place
            if (packOf(key) != pack) return changed();  // replaced on a new day, or bought in the shop
            if (!buy(key, why)) return explain();
            if (!counter) return changed();
            button->need<ClickButton>().setInteractable(false);
            flyPoints(*counter, *button);
            m_game.engine.tweens.call(taken, changed, &owner);
        });
}

// Offers a challenge pack in the popup before a level, if the points suffice: the better one first, then the
// other one.
void ChallengePacks::offerBeforeLevel(SceneObject& popup) {
    SceneObject* const holder = popup.findBelow("ChallengeHolder");
    if (!holder) return;
    const auto key = suggested();
    const bool pays =
        !FirstTime() && key && packOf(*key)->ChallengePoints <= m_game.whiteboard.valueOf(CHALLENGE_POINTS);
    holder->setActive(pays);
    if (pays)
        show(
            *key, *holder, popup, [this, &popup] { offerBeforeLevel(popup); }, Reasons::packBeforeLevel);
}
