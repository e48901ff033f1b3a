#pragma once

#include <span>

class Piece;
class Slot;
class BallPiece;
class BoosterActivator;
class ElementFamily;
class Grid;
class ILevelManager;
class PieceFactory;
class Tweens;
enum class BoosterKind;
struct Level;

namespace Quorb {
class Board;
class Goals;
class IDraw;
}  // namespace Quorb

using Slots = std::span<Slot* const>;
