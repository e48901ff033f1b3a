#pragma once

#include <string>
#include <string_view>

// The name in content of an enumeration's value: ICE_2_HIT is "ice-2-hit".
inline std::string contentName(std::string_view name) {
    std::string result(name);
    for (char& letter : result)
        if (letter == '_')
            letter = '-';
        else if (letter >= 'A' && letter <= 'Z')
            letter = static_cast<char>(letter - 'A' + 'a');
    return result;
}
