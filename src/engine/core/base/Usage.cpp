/*
 * Checks a command line against the help text itself, which thus doubles as the list of options.
 * Words are taken in order, so --help only wins over an unknown option that comes after it.
 */
#include "base/Usage.h"

#include <algorithm>
#include <cstdio>
#include <span>

namespace {

void print(std::string_view ways, std::FILE* where) {
    ways.remove_prefix(ways.starts_with('\n'));  // the raw text begins with a line break
    std::fwrite(ways.data(), 1, ways.size(), where);
}

// A number below zero is no option.
bool isOption(std::string_view word) {
    return word.size() > 1 && word[0] == '-' && (word[1] < '0' || word[1] > '9') && word[1] != '.';
}

// Finds the option as a whole word only: "--tune" doesn't match inside "--tuned", and the search
// goes on behind it.
bool names(std::string_view ways, std::string_view option) {
    constexpr std::string_view between = " \n[]|";
    for (std::size_t at = ways.find(option); at != ways.npos; at = ways.find(option, at + 1)) {
        const std::size_t end = at + option.size();
        const bool begins = at == 0 || between.find(ways[at - 1]) != between.npos;
        if (begins && (end == ways.size() || between.find(ways[end]) != between.npos)) return true;
    }
    return false;
}

}  // namespace

std::optional<int> Usage::answer(int argc, const char* const* argv) const {
    // Leaves out the program's name; without any arguments the size stays 0.
    const std::span words(argv + 1, static_cast<std::size_t>(std::max(argc - 1, 0)));
    for (const std::string_view word : words) {
        if (word == "--help" || word == "-h") {
            print(ways, stdout);
            return 0;
        }
        if (!isOption(word) || names(ways, word)) continue;
        std::fprintf(stderr, "'%s' isn't known.\n", word.data());
        return refuse();
    }
    // Options count as words here too.
    if (std::ssize(words) < leastWords) return refuse();
    return {};
}

int Usage::refuse() const {
    print(ways, stderr);
    return 2;
}
