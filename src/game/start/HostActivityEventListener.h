#pragma once

#include "scene/ComponentType.h"

#include <string_view>

// Takes the messages of the program that hosts the game on a phone, and passes them on to others.
class HostActivityEventListener : public Component {
public:
    void receive(std::string_view message, const std::string& text = {});

private:
    void respondToBackKey();
};
