/*
 * Asks the device services on each frame and switches the component's own object off once no
 * sign-in is possible. Nothing here switches it on again.
 */
#include "platform/LoginAvailability.h"

#include "platform/DeviceServices.h"
#include "scene/Scene.h"

void LoginAvailability::frame() {
    if (scene().shared<DeviceServices>().canLogin()) return;
    object().setActive(false);
    OnClose();
}

void FacebookLoginButtonAvailability::frame() {
    if (!scene().shared<DeviceServices>().facebookManager->canLogin()) object().setActive(false);
}

void GoogleLoginButtonAvailability::frame() {
    if (!scene().shared<DeviceServices>().googleManager->canLogin()) object().setActive(false);
}
