#pragma once

#include "data/NamedEnum.h"

// The languages that devices report, by the numbers that files and servers use for them.
// clang-format off
#define SYSTEM_LANGUAGES(value) \
    value(Unknown, 0) value(English, 10) value(French, 14) value(German, 15) value(Italian, 21) \
    value(Japanese, 22) value(Korean, 23) value(Portuguese, 28) value(Russian, 30) value(Spanish, 34) \
    value(Turkish, 37) value(ChineseSimplified, 40) value(ChineseTraditional, 41)
// clang-format on
NAMED_ENUM(SystemLanguage, int, SYSTEM_LANGUAGES)

// Finds the language by a device's own name for it: a language code ("zh") and a country code, which may be
// empty ("TW").
SystemLanguage systemLanguage(std::string_view language, std::string_view country);
