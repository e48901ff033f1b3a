#include "input/Typing.h"

#include "text/Text.h"

void strikeKeys(Input& input, std::string_view text) {
    for (const char32_t letter : toCodePoints(text)) {
        const bool large = letter >= U'A' && letter <= U'Z';
        const Key key{static_cast<std::int32_t>(large ? letter - U'A' + U'a' : letter)};
        input.pressKey(key, {.shift = large});
        input.type(toUtf8(std::u32string(1, letter)));
        input.releaseKey(key);
    }
}
