#pragma once

#include "catalogue/PieceTypes.h"

#include <utility>

// The plain tiles, with the names of their colours for reports and for designers.
inline constexpr std::pair<EPieceType, const char*> tileColours[] = {{EPieceType::BALL_RED, "red"},
    {EPieceType::BALL_BLUE, "blue"}, {EPieceType::BALL_GREEN, "green"}, {EPieceType::BALL_YELLOW, "yellow"},
    {EPieceType::BALL_PURPLE, "purple"}, {EPieceType::BALL_ORANGE, "orange"}};
