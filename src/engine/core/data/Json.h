#pragma once

#include <nlohmann/json.hpp>

#include <stdexcept>
#include <string>
#include <string_view>

// Members keep the order of the file: some maps are walked in that order.
using Json = nlohmann::ordered_json;

// Data from outside that can't be used. The message names the file, the member and the value.
class DataError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// `source` names the text in messages: a file, a reply.
Json parseJson(std::string_view text, std::string_view source);
