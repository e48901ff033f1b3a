#pragma once

#include "base/Ref.h"

#include <deque>
#include <functional>

// A moment that waits for its listeners: one that needs time keeps `goOn` and calls it once when it
// is done. They are asked one after the other; a listener whose owner is gone is skipped.
class HeldMoment {
public:
    using GoOn = std::function<void()>;
    void connect(const Tracked& owner, std::function<void(GoOn goOn)> handler);
    void operator()(const Tracked& whoWaits, GoOn then) const;

private:
    struct Handler {
        LifeToken owner;
        std::function<void(GoOn)> call;
    };
    static void next(std::deque<Handler> left, const LifeToken& whoWaits, const GoOn& then);
    std::deque<Handler> m_handlers;
};
