#include "data/Json.h"

#include <fmt/format.h>

Json parseJson(std::string_view text, std::string_view source) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // byte order mark
    try {
        return Json::parse(text);
    } catch (const Json::exception& error) {  // also of a number that no double can hold
        throw DataError(fmt::format("{}: no JSON: {}", source, error.what()));
    }
}
