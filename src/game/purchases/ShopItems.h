#pragma once

#include "player/Purse.h"

class AssetManager;
class SceneObject;

// What packs and offers hold besides their price: how it looks in a row, and how it flies off to the player.
namespace ShopItems {

std::string grouped(int number);  // "12,500"
std::string amountText(WhiteboardPredefinedId good, int amount);
SceneObject* show(AssetManager& assets, WhiteboardPredefinedId good, int amount, SceneObject& holder);

// A picture for each but the coins into the places of a row, as long as there are any; the others are hidden.
void fill(AssetManager& assets, const Purse::Amounts& goods, const SceneObject& row);

void fly(AssetManager& assets, const Purse::Amounts& goods);

}  // namespace ShopItems
