#pragma once

#include "Feature.h"

// Knows when the player was here last, and asks for a welcome after a week away.
class ComingBackController : public Feature {
public:
    explicit ComingBackController(Heart& game);
};
