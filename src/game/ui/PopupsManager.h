#pragma once

#include <string_view>

// Popups that many places open.
namespace PopupsManager {
void OpenBankPopup();                           // where gold is to be had
void ShowFlyingMessage(std::string_view text);  // in English; takes the place of an earlier one
}  // namespace PopupsManager
