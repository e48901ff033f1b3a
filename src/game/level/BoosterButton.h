#pragma once

#include "level/LevelTypes.h"

#include "player/PurchaseItem.h"
#include "player/Whiteboard.h"
#include "scene/SceneObject.h"

#include <array>

class InfiniteBoostersManager;
namespace Quorb {
class Board;
}

// What is fixed of a booster that the player keeps in stock.
struct StockBooster {
    std::string_view slot;         // ends the names of its objects: "ButtonAddBooster01"
    std::string_view balanceName;  // by which the balance says when it is first given, and how many
    WhiteboardPredefinedId enabledId, amountId, infiniteID;
    PurchaseItem purchaseItem;
    std::vector<EPieceType> boosters;  // put on the board when the level starts
    std::string_view lockMessage, infinityMessage;
};
// "01" to "03" are chosen before a level, "04" is the pickaxe.
const std::vector<StockBooster>& stockBoosters();
const StockBooster& stockBooster(std::string_view slot);

// The button of such a booster. Its holder has an object for each state, of which it shows one.
class BoosterButton {
public:
    enum class State { Add, Amount, Locked, Selected, Infinity, Count };

    BoosterButton(const StockBooster& booster, SceneObject& holder, Whiteboard& whiteboard,
        const InfiniteBoostersManager* infinite = nullptr);

    bool selected = false;
    const StockBooster& booster;

    void UpdateState();  // after whatever may have changed it
    void SetState(State state);
    [[nodiscard]] State state() const { return m_state; }
    [[nodiscard]] SceneObject* ButtonHolder() const { return m_holder.get(); }
    // In a level, only while its board is at rest.
    [[nodiscard]] bool CanBeSelected(Quorb::Board* board = nullptr) const;

private:
    [[nodiscard]] bool locked() const;

    Ref<SceneObject> m_holder;
    Whiteboard& m_whiteboard;
    Ref<const InfiniteBoostersManager> m_infiniteBoostersManager;
    std::array<Ref<SceneObject>, static_cast<std::size_t>(State::Count)> m_buttons;
    State m_state = State::Count;
};
