#pragma once

#include "clubs/ClubDocuments.h"

class AssetManager;
class SceneObject;

// Fills the cards and rows that show a club, as far as their templates have parts for it.
namespace ClubCard {

inline constexpr int MAX_PLAYERS_IN_CLUB = 50;

Clubs::ClubDesc descriptionOf(const Clubs::Club& club);
void show(AssetManager& assets, const SceneObject& card, const Clubs::ClubDesc& club);

// badges() names the badges from which a club's founder chooses. SetClubIcon() shows the first of them for a
// club without a badge, and nothing for an unknown name, which only another program can send.
std::vector<std::string> badges(AssetManager& assets);
void SetClubIcon(AssetManager& assets, std::string_view icon, const SceneObject* image);

}  // namespace ClubCard
