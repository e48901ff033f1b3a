#pragma once

#include "base/Event.h"

// When a listener is called: before the others, among them, or after them.
enum class Rank { first, normal, last };

template <class... Args>
class RankedEvent {
public:
    template <class... Handler>
    HandlerId connect(Handler&&... handler) {
        return at(Rank::normal).connect(std::forward<Handler>(handler)...);
    }
    [[nodiscard]] Event<Args...>& at(Rank rank) { return m_byRank[static_cast<std::size_t>(rank)]; }
    void operator()(Args... args) const {
        for (const Event<Args...>& each : m_byRank) each(args...);
    }

private:
    std::array<Event<Args...>, 3> m_byRank;
};
