#pragma once

#include "render/Cuts.h"
#include "scene/Scene.h"

// On what comes and goes all at once and changes much of the picture: a camera, a screen, a dark panel. What
// the player saw before then fades over what he sees next. Popups (see Canvas) don't need it.
class SoftCut : public Component {
protected:
    void enable() override { scene().shared<Cuts>().enter(*this, false); }
    void disable() override { scene().shared<Cuts>().leave(*this); }
};
