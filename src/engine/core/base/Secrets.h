#pragma once

#include <string>

// From now on logs show "..." instead of this text. Logs are passed on to whoever helps, and this is a text
// with which anybody could pass for the player.
void keepOutOfLogs(const std::string& secret);
// For texts that are written to files beside the log. May be called by any thread.
[[nodiscard]] std::string withoutSecrets(std::string text);
