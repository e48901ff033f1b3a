#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"

// These components take away an offer to sign in as soon as there is nothing left to sign in to.

// Hides the whole choice of services.
class LoginAvailability : public Component {
public:
    Event<> OnClose;

protected:
    void frame() override;
};

// Hides the button of one service.
class FacebookLoginButtonAvailability : public Component {
protected:
    void frame() override;
};
class GoogleLoginButtonAvailability : public Component {
protected:
    void frame() override;
};
