#pragma once

#include "catalogue/Coordinates.h"

#include <vector>

// The cells that an explosion reaches, as distances from the power-up's cell. Each function adds to the list,
// in the order of the hits.
namespace PowUpPatterns {

using Pattern = std::vector<Point>;

void initDiamondMask(Pattern& cells, int size);
void initDiamondCross(Pattern& cells, int size);       // a square without its corners
void initDiamondCutOffMask(Pattern& cells, int size);  // a diamond without its tips
void initSquareMask(Pattern& cells, int size);
void initVerLineMask(Pattern& cells, int height, int size);
void initHorLineMask(Pattern& cells, int width, int size);
void initCrossLineMask(Pattern& cells, int width, int height, int size);

}  // namespace PowUpPatterns
