#pragma once

#include "base/Event.h"

#include <string_view>

// Which popups were opened, by the keys of their templates, for whoever reports it:
// `scene.shared<ShownPopups>()`.
struct ShownPopups {
    Event<std::string_view> OnShown;
};
