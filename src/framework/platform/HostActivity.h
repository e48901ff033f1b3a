#pragma once

#include "base/Event.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The program that hosts the game on a phone. It does what only such a program can, and tells
// things by messages. This class is for devices without one: nothing happens.
class HostActivity : public Tracked {
public:
    // False when nobody does it.
    virtual bool call(std::string_view /*method*/, const std::string& /*argument*/ = {}) { return false; }
    [[nodiscard]] virtual std::optional<std::vector<std::string>> list(std::string_view /*method*/) {
        return {};
    }

    Event<std::string_view, const std::string&> OnMessage;  // the message's name, and its text
};
