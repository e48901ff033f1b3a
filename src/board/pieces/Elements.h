#pragma once

class PieceFactory;

// Each function adds the types of one family to the factory. PieceFactory.cpp calls them all.
void addBananas(PieceFactory& factory);
void addBeach(PieceFactory& factory);
void addBees(PieceFactory& factory);
void addColorBlockers(PieceFactory& factory);
void addColorTiles(PieceFactory& factory);
void addCovers(PieceFactory& factory);
void addCrystals(PieceFactory& factory);
void addDroppers(PieceFactory& factory);
void addHulaDolls(PieceFactory& factory);
void addIceSpawners(PieceFactory& factory);
void addJellyfishTanks(PieceFactory& factory);
void addJewelWheels(PieceFactory& factory);
void addLeafBlocks(PieceFactory& factory);
void addPackages(PieceFactory& factory);
void addPinmaps(PieceFactory& factory);
void addPowerUpBlockers(PieceFactory& factory);
void addPowerUps(PieceFactory& factory);
void addSnails(PieceFactory& factory);
void addSpawningBlocks(PieceFactory& factory);
void addSplittingElements(PieceFactory& factory);
void addStateGroups(PieceFactory& factory);
void addSuperColorRockets(PieceFactory& factory);
void addWater(PieceFactory& factory);
