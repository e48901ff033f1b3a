#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// Why the game couldn't use a balance text; nothing when it can. The content build refuses such a text, and
// the game refuses one that comes from a server. `key` is the one by which the game asks for it.
std::vector<std::string> balanceFaults(std::string_view key, std::string_view text);

// Asks features about balance texts from a server, since of some texts only they know the form.
// `ProgramParts` sets it in `scene.shared<BalanceJudge>()`.
struct BalanceJudge {
    std::function<std::vector<std::string>(std::string_view key, std::string_view text)> faults;
};
