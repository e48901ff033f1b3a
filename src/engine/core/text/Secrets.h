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
