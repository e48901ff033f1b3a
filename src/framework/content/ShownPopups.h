#pragma once

#include "base/Event.h"

#include <string_view>

// The popups that were opened, by the keys of their templates, for reports: `scene.shared<ShownPopups>()`.
struct ShownPopups {
    Event<std::string_view> OnShown;
};
