#pragma once

#include "level/StockBooster.h"
#include "player/Whiteboard.h"
#include "scene/SceneObject.h"

#include <array>

class InfiniteBoostersManager;
namespace Quorb {
class Board;
}

// The button of a booster that the player keeps in stock. Its holder has an object for each state, of which
// it shows one.
class BoosterButton {
public:
    enum class State { Add, Amount, Locked, Selected, Infinity, Count };

    BoosterButton(const StockBooster& booster, SceneObject& holder, Whiteboard& whiteboard,
        const InfiniteBoostersManager* infinite = nullptr);

    bool selected = false;
    const StockBooster& booster;

    void UpdateState();  // call it after anything that may have changed the state
    void SetState(State state);
    [[nodiscard]] State state() const { return m_state; }
    [[nodiscard]] SceneObject* ButtonHolder() const { return m_holder.get(); }
    // Whether the player has a booster of this kind to use. If a `board` is given, it must also be at rest.
    [[nodiscard]] bool CanBeSelected(Quorb::Board* board = nullptr) const;

private:
    [[nodiscard]] bool locked() const;

    Ref<SceneObject> m_holder;
    Whiteboard& m_whiteboard;
    Ref<const InfiniteBoostersManager> m_infiniteBoostersManager;
    std::array<Ref<SceneObject>, static_cast<std::size_t>(State::Count)> m_buttons;
    State m_state = State::Count;
};
