/*
 * Answers questions about single characters from HarfBuzz's default Unicode functions, so no
 * tables are kept here.
 */
#include "text/Characters.h"

#include <hb.h>

namespace {

hb_unicode_general_category_t categoryOf(char32_t character) {
    return hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
}

}  // namespace

bool isLetter(char32_t character) {
    switch (categoryOf(character)) {
    case HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_MODIFIER_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_OTHER_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_TITLECASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER: return true;
    default: return false;
    }
}

// Enclosing marks, such as a circle around a letter, don't count.
bool isMark(char32_t character) {
    switch (categoryOf(character)) {
    case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK: return true;
    default: return false;
    }
}

// Lists what can't be seen, so a character of another category counts as visible, marks included.
// Characters for private use count as invisible, even if a font draws them.
bool isVisible(char32_t character) {
    switch (categoryOf(character)) {
    case HB_UNICODE_GENERAL_CATEGORY_CONTROL:
    case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
    case HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_PRIVATE_USE:
    case HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_SURROGATE:
    case HB_UNICODE_GENERAL_CATEGORY_UNASSIGNED: return false;
    default: return true;
    }
}

// The letter e (U+0065) with the acute accent U+0301 gives U+00E9. For a pair without a single
// character the result is none, and `both` is not used.
std::optional<char32_t> compose(char32_t letter, char32_t mark) {
    hb_codepoint_t both = 0;
    const bool exists = hb_unicode_compose(hb_unicode_funcs_get_default(), letter, mark, &both) != 0;
    return exists ? std::optional<char32_t>(both) : std::nullopt;
}
