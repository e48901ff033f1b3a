#pragma once

#include "base/Ref.h"

#include <deque>
#include <functional>

// An event that waits for its listeners (an asynchronous one). They are called one after the other, and each
// calls `goOn` once when it is done. A listener whose owner is gone is skipped.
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
