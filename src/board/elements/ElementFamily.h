#pragma once

#include "fwd.h"
#include "turns/Turns.h"

#include <algorithm>
#include <utility>
#include <vector>

// The state and the rules that pieces of one family share beyond their hooks: water, crabs, wheels, ...
//
// Board::family makes a family when the first piece of it asks, so most levels have none. The board's step
// calls all families at the same fixed moments, in the order of FamilyPlace.
enum class FamilyPlace {
    eightHitBlockers,
    colorChangers,
    groupBlockers,
    beach,
    droppers,
    pinmaps,
    hulaDolls,
    crystals,
    expandingBlockers,
    // From here on: families that collect work until the board is quiet, in the order in which they do it.
    waterSpawners,
    treeStumps,
    drums,
    watermelons,
    packages,
    extraMoves,
    snails,
    bananas,
    hives,
    chargedTiles,
    jewelWheels,
    count
};

class ElementFamily {
public:
    virtual ~ElementFamily() = default;

    // Each of these functions makes something wait for as long as a family answers true.
    [[nodiscard]] virtual bool holdsStep() const { return false; }    // the whole board waits
    [[nodiscard]] virtual bool holdsTaps() const { return false; }    // taps wait, and the board is not idle
    [[nodiscard]] virtual bool holdsResult() const { return false; }  // the level is neither won nor lost
    [[nodiscard]] virtual bool busy() const { return false; }         // counts as if a piece moved
    [[nodiscard]] virtual bool holdsRest() const { return false; }    // the board is not idle

    // Moments of a level, in the order in which a step has them.
    virtual void onLevelBuilt() {}
    virtual void onTap() {}       // before a tap is given to its slot
    virtual void afterTap() {}    // only if the tap did something
    virtual void onMoveUsed() {}  // when the move is counted
    virtual void onTurnEnd(TurnEndType) {}
    virtual void afterTurnEnds() {}  // before gravity
    virtual void redraw() {}         // after gravity
    virtual void advance(float /*deltaTime*/, bool /*busy*/) {}
    // The step calls the following only when nothing moves.
    virtual void onUncovered(Slots) {}       // a blanket has gone
    virtual bool atRest() { return false; }  // true: something leaves the board, so nothing swaps or spreads
    virtual bool spread() { return false; }  // true: something has spread
    virtual bool doQueuedWork() { return false; }  // true: there was work
    virtual void whenQuiet() {}                    // called when no family had work
};

// A family of elements that act only on a quiet board, each once, in the order in which they were added. Taps
// are refused until all have acted.
template <class Element>
class WaitingFamily : public ElementFamily {
public:
    void add(Element& element) {
        if (std::ranges::find(m_waiting, &element) == m_waiting.end()) m_waiting.push_back(&element);
    }
    [[nodiscard]] bool holdsTaps() const override { return !m_waiting.empty(); }
    bool doQueuedWork() override {
        if (m_waiting.empty()) return false;
        std::vector<Element*> ready = std::exchange(m_waiting, {});
        std::erase_if(ready, [](const Element* element) { return !element->m_inSlot; });
        work(ready);
        return true;
    }

protected:
    virtual void work(const std::vector<Element*>& ready) = 0;

private:
    std::vector<Element*> m_waiting;
};
