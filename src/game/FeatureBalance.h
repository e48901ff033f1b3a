#pragma once

#include <string>
#include <string_view>
#include <vector>

// Why a feature couldn't use a balance text from a server; nothing when all can. This is for texts of which
// only features know the form; `balanceFaults` judges the others.
std::vector<std::string> featureBalanceFaults(std::string_view key, std::string_view text);
