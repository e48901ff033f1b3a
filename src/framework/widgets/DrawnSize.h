#pragma once

#include "scene/ComponentType.h"

// Gives its object the pivot of the sprite that it shows, and the sprite's size multiplied by `times`.
class DrawnSize : public Component {
public:
    float times = 1;
    RECORD(DrawnSize, times)

protected:
    void wake() override;
};
