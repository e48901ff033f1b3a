#pragma once

#include "clubs/ClubDocuments.h"

class AssetManager;
class SceneObject;

// Fills the cards and rows that show a club, as far as their templates have parts for it.
namespace ClubCard {

inline constexpr int MAX_PLAYERS_IN_CLUB = 50;

Clubs::ClubDesc descriptionOf(const Clubs::Club& club);
void show(AssetManager& assets, const SceneObject& card, const Clubs::ClubDesc& club);

// The badges are those from which a club's founder chooses. A club without a badge shows the first
// one. An unknown name, which only another program can send, shows nothing.
std::vector<std::string> badges(AssetManager& assets);
void SetClubIcon(AssetManager& assets, std::string_view icon, const SceneObject* image);

}  // namespace ClubCard
