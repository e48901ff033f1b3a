#pragma once

#include "base/Event.h"

#include <map>
#include <string>

// The buttons of the island's display, by the names of their objects. Each feature says what its
// buttons do, and may do so at any time.
class Hud {
public:
    template <class... Handler>
    void button(std::string_view name, Handler&&... handler) {
        m_buttons[std::string(name)].connect(std::forward<Handler>(handler)...);
    }
    void press(const std::string& name) const {
        if (const auto found = m_buttons.find(name); found != m_buttons.end()) found->second();
    }

private:
    std::map<std::string, Event<>> m_buttons;
};
