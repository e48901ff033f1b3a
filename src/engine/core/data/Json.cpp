#include "data/Json.h"

#include <fmt/format.h>

namespace {

constexpr int deepestNesting = 100;

// Values are copied, written and destroyed recursively, so a text that nests too deeply could overflow the
// stack. This is checked before anything is parsed.
bool nestsTooDeep(std::string_view text) {
    int depth = 0;
    for (std::size_t at = 0; at < text.size(); ++at) switch (text[at]) {
        case '"':
            while (++at < text.size() && text[at] != '"')
                if (text[at] == '\\') ++at;
            break;
        case '[':
        case '{':
            if (++depth > deepestNesting) return true;
            break;
        case ']':
        case '}': --depth; break;
        default: break;
        }
    return false;
}

}  // namespace

Json parseJson(std::string_view text, std::string_view source) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // byte order mark
    if (nestsTooDeep(text))
        throw DataError(fmt::format("{}: no JSON: nested deeper than {}", source, deepestNesting));
    try {
        return Json::parse(text);
    } catch (const Json::exception& error) {  // also thrown for a number that is too large for a double
        std::string_view reason = error.what();
        if (const std::size_t number = reason.find("] "); number != reason.npos)
            reason.remove_prefix(number + 2);  // without the library's own error number
        // The message is cut before the text that it quotes: this may be a password whose quotes are missing,
        // and messages get into logs.
        for (const std::string_view quoted : {"; last read", " parsing '"})
            reason = reason.substr(0, reason.find(quoted));
        throw DataError(fmt::format("{}: no JSON: {}", source, reason));
    }
}
