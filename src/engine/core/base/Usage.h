#pragma once

#include <optional>
#include <string_view>

// The help text of a program, with a line for each way to call it. Only options (words that begin with '-')
// that stand in this text are accepted.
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

    // The exit code, if the program has to end at once: 0 after --help, 2 after an unknown option or too
    // few words.
    [[nodiscard]] std::optional<int> answer(int argc, const char* const* argv) const;
    // Prints the help text and returns 2, for mistakes that only the program itself can find.
    [[nodiscard]] int refuse() const;
};
