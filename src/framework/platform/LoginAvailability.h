#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"

// These take an offer to sign in away as soon as there is nothing left to sign in to.

// The whole choice.
class LoginAvailability : public Component {
public:
    Event<> OnClose;

protected:
    void frame() override;
};

// The button of one service.
class FacebookLoginButtonAvailability : public Component {
protected:
    void frame() override;
};
class GoogleLoginButtonAvailability : public Component {
protected:
    void frame() override;
};
