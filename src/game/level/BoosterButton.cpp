#include "level/BoosterButton.h"

#include "Board.h"
#include "level/InfiniteBoostersManager.h"
#include "player/BalanceNames.h"
#include "player/ids/BoosterIds.h"

using enum WhiteboardPredefinedId;
using EPieceType::DIAMOND_5;
using EPieceType::LINE_3_ROCKET_EITHER;
using EPieceType::RECHARGEABLE;

const std::vector<StockBooster>& stockBoosters() {
    static const std::vector<StockBooster> all = {
        {"01", BalanceNames::PREGAME_BOOSTER_TWO_SMALL_BOMBS, PREGAME_BOOSTER_TWO_SMALL_BOMBS_ENABLED,
            PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT, INFINITE_BOOSTER_TWO_SMALL_BOMBS,
            PurchaseItem::PREGAME_BOOSTER_TWO_SMALL_BOMBS_X3, {DIAMOND_5, DIAMOND_5},
            "Double Bombs unlock at level 11!", "Start the level with a Double Bomb"},
        {"02", BalanceNames::PREGAME_BOOSTER_CHARGED_CHIBI, PREGAME_BOOSTER_CHARGED_CHIBI_ENABLED,
            PREGAME_BOOSTER_CHARGED_CHIBI_COUNT, INFINITE_BOOSTER_CHARGED_CHIBI,
            PurchaseItem::PREGAME_BOOSTER_CHARGED_CHIBI_X3, {RECHARGEABLE},
            "Rainbow Pearls unlock at level 15!", "Start the level with a Rainbow Pearl"},
        {"03", BalanceNames::PREGAME_BOOSTER_CHIBI_WITH_ROCKET, PREGAME_BOOSTER_CHIBI_WITH_ROCKET_ENABLED,
            PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT, INFINITE_BOOSTER_CHIBI_WITH_ROCKET,
            PurchaseItem::PREGAME_BOOSTER_CHIBI_WITH_ROCKET_X3, {RECHARGEABLE, LINE_3_ROCKET_EITHER},
            "Triple Rockets + Rainbow Pearls unlock at level 19!",
            "Start the level with a Triple Rocket + Rainbow Pearl "},
        {"04", BalanceNames::PICKAXE, PICKAXE_ENABLED, PICKAXE_COUNT, NONE, PurchaseItem::PICKAXE_X3, {}, {},
            {}},
    };
    return all;
}

const StockBooster& stockBooster(std::string_view slot) {
    return *std::ranges::find(stockBoosters(), slot, &StockBooster::slot);
}

BoosterButton::BoosterButton(const StockBooster& of, SceneObject& holder, Whiteboard& whiteboard,
    const InfiniteBoostersManager* infinite)
    : booster(of), m_holder(holder), m_whiteboard(whiteboard), m_infiniteBoostersManager(infinite) {
    constexpr std::string_view names[] = {"Add", "Amount", "Locked", "Selected", "Infinity"};
    for (std::size_t i = 0; i < m_buttons.size(); ++i)
        m_buttons[i] = holder.findBelow(fmt::format("Button{}Booster{}", names[i], of.slot));
    UpdateState();
}

void BoosterButton::SetState(State state) {
    m_state = state;
    for (std::size_t i = 0; i < m_buttons.size(); ++i)
        if (m_buttons[i]) m_buttons[i]->setActive(i == static_cast<std::size_t>(state));
}

bool BoosterButton::locked() const { return m_whiteboard.valueOf(booster.enabledId) == 0; }

void BoosterButton::UpdateState() {
    const bool infinite =
        m_infiniteBoostersManager && m_infiniteBoostersManager->isActive(booster.infiniteID);
    SetState(infinite                                     ? State::Infinity
             : locked()                                   ? State::Locked
             : selected                                   ? State::Selected
             : m_whiteboard.valueOf(booster.amountId) > 0 ? State::Amount
                                                          : State::Add);
}

bool BoosterButton::CanBeSelected(Quorb::Board* board) const {
    return !locked() && m_whiteboard.valueOf(booster.amountId) >= 1 &&
           (!board || board->boosters().CanBeSelectedShovel());
}
