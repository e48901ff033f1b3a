#pragma once

#include <optional>
#include <string_view>

// How a program is used: a line for each way. Every word that begins with '-' and that it knows stands there.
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

    // For `main` to return: 0 after --help, 2 after a word that begins with '-' and isn't known, or too few words. None: it goes on.
    [[nodiscard]] std::optional<int> answer(int argc, const char* const* argv) const;
    // The same for what only the program finds wrong.
    [[nodiscard]] int refuse() const;
};
