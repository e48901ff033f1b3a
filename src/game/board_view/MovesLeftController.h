#pragma once

#include "scene/ComponentType.h"
#include "scene/Scene.h"

// Shows its object while only a few moves are left, and plays the object's sound at each of these moves.
class MovesLeftController : public Component {
public:
    void setTurnsLeft(int movesLeft);
    void deactivate() { object().setActive(false); }

    RECORD(MovesLeftController, FormMoves, ToMoves)

protected:
    void start() override;

private:
    int FormMoves = 3;
    int ToMoves = 0;
    int m_sounded = 0;  // the number of moves at which it last sounded
};
