#pragma once

#include <string>
#include <string_view>

class Heart;

// Letters to those who make the game, which the device's own mail program sends. What we need to
// know of the device stands below the player's words.
namespace Mail {

bool canWrite(const Heart& game);  // whether the settings have an address for letters
void write(const Heart& game, std::string_view subject);

std::string MyEscapeURL(std::string_view text);

}  // namespace Mail
