#pragma once

#include "base/Ref.h"
#include "meta/MovingCameraBlocker.h"

// Base of popups that hold the island's camera while they are shown.
class IPopup : public Tracked {
public:
    static void DisableMovingCamera() { MovingCameraBlocker::Disable(); }
    static void EnableMovingCamera() { MovingCameraBlocker::Enable(); }
};
