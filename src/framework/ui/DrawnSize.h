#pragma once

#include "scene/ComponentType.h"

// Gives the picture beside it the size of its drawing, so many times, and the drawing's pivot.
class DrawnSize : public Component {
public:
    float times = 1;
    RECORD(DrawnSize, times)

protected:
    void wake() override;
};
