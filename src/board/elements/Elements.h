#pragma once

class PieceFactory;

// One function for each family: it says which types the family makes. PieceFactory.cpp calls them all.
void addBeach(PieceFactory& factory);
void addColorTiles(PieceFactory& factory);
void addColorBlockers(PieceFactory& factory);
void addCovers(PieceFactory& factory);
void addDroppers(PieceFactory& factory);
void addIceSpawners(PieceFactory& factory);
void addJellyfishTanks(PieceFactory& factory);
void addLeafBlocks(PieceFactory& factory);
void addPackages(PieceFactory& factory);
void addPowerUpBlockers(PieceFactory& factory);
void addPowerUps(PieceFactory& factory);
void addSnails(PieceFactory& factory);
void addSpawningBlocks(PieceFactory& factory);
void addSplittingElements(PieceFactory& factory);
void addSuperColorRockets(PieceFactory& factory);
void addWater(PieceFactory& factory);
