#pragma once

#include "text/Text.h"

#include <initializer_list>

// What a server says of a failure may name its host or the account. Neither stands in a log or on a screen.
inline std::string withoutSecrets(std::string text, std::initializer_list<std::string_view> secrets) {
    for (const std::string_view secret : secrets)
        if (!secret.empty()) text = replaceEach(text, secret, "...");
    return text;
}
