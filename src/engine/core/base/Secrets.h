#pragma once

#include "text/Text.h"

#include <initializer_list>

// A server's words about a failure may name its host or the account. This takes such secrets out,
// because they belong neither in a log nor on a screen.
inline std::string withoutSecrets(std::string text, std::initializer_list<std::string_view> secrets) {
    for (const std::string_view secret : secrets)
        if (!secret.empty()) text = replaceEach(text, secret, "...");
    return text;
}

// From now on logs show "..." instead of this text. Logs are passed on to whoever helps, and this is a text
// with which anybody could pass for the player.
void keepOutOfLogs(const std::string& secret);
// Takes out what is kept out of logs, for texts in files beside them. May be called by any thread.
[[nodiscard]] std::string withoutSecrets(std::string text);
