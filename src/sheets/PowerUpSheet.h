#pragma once

#include "Sheet.h"
#include "design/Level.h"
#include "files/Files.h"

// Which groups of tiles make power-ups, in all levels alike: the columns "Tiles to create" and "Chibi Defaul
// Fill" of the sheet "Items List and Cost". A row that lacks one of the numbers makes nothing.
std::vector<PowerUp> powerUpsFrom(const Sheet& sheet);
[[nodiscard]] bool isPowerUp(std::string_view item);  // in the column "Item"
// The same from the folder with the sheets, and where it lies there.
std::vector<PowerUp> readPowerUps(const Path& balance);
Path powerUpSheet(const Path& balance);
