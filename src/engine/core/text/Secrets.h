#pragma once

#include "text/Text.h"

#include <initializer_list>

// Replaces secrets in a server's error message, such as its host or the account: they
// belong neither in a log nor on a screen.
inline std::string withoutSecrets(std::string text, std::initializer_list<std::string_view> secrets) {
    for (const std::string_view secret : secrets)
        if (!secret.empty()) text = replaceEach(text, secret, "...");
    return text;
}
