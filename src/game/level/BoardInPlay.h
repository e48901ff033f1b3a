#pragma once

class Scene;
namespace Quorb {
class Board;
}

// The board on which somebody plays, until his level is decided: what goes off in a win's feast counts for nothing.
Quorb::Board* boardInPlay(Scene& scene);
