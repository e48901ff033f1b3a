#pragma once

#include <string>
#include <string_view>
#include <vector>

class AssetStore;
class Languages;
class Pack;

// What features need beside their rows in the code, and don't find in the content; each fault is
// named with its cure. `content` is a pack that holds all of the content.

std::vector<std::string> boardFaults(const Pack& content);
// The game drops a live event whose texts make no sense, so this checks them, and those of
// `offers`, which travel on their own.
std::vector<std::string> eventFaults(Pack& content, std::string_view offers);
std::vector<std::string> boosterFaults(Pack& content, AssetStore& store, const Languages& languages);
