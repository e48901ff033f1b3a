#pragma once

#include <optional>
#include <string_view>

// How a program is used: a line for each way. The program knows the options (words that begin with
// '-') that stand in these lines, and no others.
//
//     constexpr Usage usage{.leastWords = 1, .ways = R"(
//     curve crab            how hard this level is
//     curve --tune crab     the same, and changes its moves
//     )"};
//     int main(int argc, char** argv) {
//         if (const auto done = usage.answer(argc, argv)) return *done;
//
struct Usage {
    int leastWords = 0;
    std::string_view ways;

    // What `main` returns at once: 0 after --help, 2 after an unknown option or too few words. None
    // when the program may go on.
    [[nodiscard]] std::optional<int> answer(int argc, const char* const* argv) const;
    // Prints the ways and gives 2, for a mistake that only the program itself can find.
    [[nodiscard]] int refuse() const;
};
