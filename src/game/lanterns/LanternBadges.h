#pragma once

#include "scene/ComponentType.h"

class Lanterns;

// Shows on a button that leads to the lanterns how many gifts wait there.
class ExtraLanternsRequest : public Component {
public:
    Ref<SceneObject> badge;  // shows the number of gifts in its text
    RECORD(ExtraLanternsRequest, badge)

protected:
    void frame() override;
};

// Shows a mark while the inbox is full of gifts.
class ExtraLanternsFullness : public Component {
public:
    Ref<SceneObject> FullnessObj;
    RECORD(ExtraLanternsFullness, FullnessObj)

protected:
    void frame() override;
};
