#pragma once

#include "base/Event.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The program that hosts the game on a phone. It does what only such a program can, and sends messages to the
// game. This class is for devices without such a program: nothing happens.
class HostActivity : public Tracked {
public:
    // Calls a method of the host program. Returns false when there is no host with this method.
    virtual bool call(std::string_view /*method*/, const std::string& /*argument*/ = {}) { return false; }
    [[nodiscard]] virtual std::optional<std::vector<std::string>> list(std::string_view /*method*/) {
        return {};
    }

    Event<std::string_view, const std::string&> OnMessage;  // the message's name, and its text
};
