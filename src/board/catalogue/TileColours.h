#pragma once

#include "catalogue/PieceTypes.h"

#include <utility>

// The plain tiles, and what their colours are called in reports and by designers.
inline constexpr std::pair<EPieceType, const char*> tileColours[] = {{EPieceType::BALL_RED, "red"},
    {EPieceType::BALL_BLUE, "blue"}, {EPieceType::BALL_GREEN, "green"}, {EPieceType::BALL_YELLOW, "yellow"},
    {EPieceType::BALL_PURPLE, "purple"}, {EPieceType::BALL_ORANGE, "orange"}};
