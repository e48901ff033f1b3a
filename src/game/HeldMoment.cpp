/*
 * Calls the listeners one by one by passing the remaining queue along inside each goOn, and ends
 * with `then` unless the waiting object is gone.
 */
#include "HeldMoment.h"

void HeldMoment::connect(const Tracked& owner, std::function<void(GoOn goOn)> handler) {
    std::erase_if(m_handlers, [](const Handler& each) { return each.owner.gone(); });
    m_handlers.push_back({owner.lifeToken(), std::move(handler)});
}

void HeldMoment::operator()(const Tracked& whoWaits, GoOn then) const {
    // The list is copied, so listeners connected meanwhile wait for the next round.
    next(m_handlers, whoWaits.lifeToken(), then);
}

void HeldMoment::next(std::deque<Handler> left, const LifeToken& whoWaits, const GoOn& then) {
    while (!left.empty() && left.front().owner.gone()) left.pop_front();
    if (whoWaits.gone()) return;
    if (left.empty()) return then();
    const Handler handler = std::move(left.front());
    left.pop_front();
    // A second goOn from the same listener is ignored, or the rest would run twice.
    handler.call([left = std::move(left), whoWaits, then, answered = false]() mutable {
        if (!std::exchange(answered, true)) next(std::move(left), whoWaits, then);
    });
}
