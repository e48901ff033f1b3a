#pragma once

#include "scene/ComponentType.h"

// Gives the picture beside it the pivot of its drawing, and the drawing's size multiplied by `times`.
class DrawnSize : public Component {
public:
    float times = 1;
    RECORD(DrawnSize, times)

protected:
    void wake() override;
};
