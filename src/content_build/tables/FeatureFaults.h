#pragma once

#include <string>
#include <string_view>
#include <vector>

class AssetStore;
class Languages;
class Pack;

// These functions list content that features need and that is missing: a row in the code isn't enough for a
// new feature. Each fault says how to mend it. `content` is a pack that holds all of the content.

std::vector<std::string> boardFaults(const Pack& content);
// Checks the names of goals, and what lessons say of pieces.
std::vector<std::string> pieceTextFaults(Pack& content, const Languages& languages);
// Checks the texts of live events, and the texts in `offers`, which are published apart. The game ignores an
// event whose texts make no sense.
std::vector<std::string> eventFaults(Pack& content, std::string_view offers);
// Names what the calendar has on sale and no offer belongs to: nobody would see it. Both texts are those that
// are published.
std::vector<std::string> saleFaults(std::string_view calendar, std::string_view offers);
// The other way round: offers for which the calendar has no day, or none yet.
std::vector<std::string> unseenOffers(std::string_view calendar, std::string_view offers);
std::vector<std::string> boosterFaults(Pack& content, AssetStore& store, const Languages& languages);
// Checks that players can choose each language that they are offered.
std::vector<std::string> languageFaults(Pack& content, AssetStore& store, const Languages& languages);
