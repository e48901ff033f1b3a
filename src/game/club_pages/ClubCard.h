#pragma once

#include "clubs/ClubDocuments.h"

class AssetManager;
class SceneObject;

// What cards and rows tell of a club, in the parts that their templates have for it.
namespace ClubCard {

inline constexpr int MAX_PLAYERS_IN_CLUB = 50;

Clubs::ClubDesc descriptionOf(const Clubs::Club& club);
void show(AssetManager& assets, const SceneObject& card, const Clubs::ClubDesc& club);

// Badges are those that one can choose when a club is founded. A club without one has the first; a name that isn't among them,
// which only another program can send, shows nothing.
std::vector<std::string> badges(AssetManager& assets);
void SetClubIcon(AssetManager& assets, std::string_view icon, const SceneObject* image);

}  // namespace ClubCard
