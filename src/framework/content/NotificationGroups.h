#pragma once

#include <string_view>

// The groups of notifications, as the sheet names them. At most one of a group is sent in half a day.
inline constexpr std::string_view notificationGroups[] = {"Regular notifications", "Event notifications"};
