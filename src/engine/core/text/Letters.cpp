#include "text/Letters.h"

#include "text/Text.h"

#include <wctype.h>

namespace {

// Without this locale the system's own functions know English letters only.
locale_t everyAlphabet() {
    static const locale_t known = [] {
        const locale_t plain = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return plain ? plain : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    return known;
}

}  // namespace

std::string lowerCase(std::string_view text) {
    std::u32string characters = toCodePoints(text);
    for (char32_t& c : characters)
        c = static_cast<char32_t>(towlower_l(static_cast<wint_t>(c), everyAlphabet()));
    return toUtf8(characters);
}
