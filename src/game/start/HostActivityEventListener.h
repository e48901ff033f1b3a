#pragma once

#include "scene/ComponentType.h"

#include <string_view>

// Takes what the program that hosts the game on a phone tells it, by the names of its messages.
// Others hear of them too.
class HostActivityEventListener : public Component {
public:
    void receive(std::string_view message, const std::string& text = {});

private:
    void respondToBackKey();
};
