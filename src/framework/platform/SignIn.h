#pragma once

#include "base/Event.h"

// A place where players sign in, so that their progress is kept beside this device too.
class SignInService : public Tracked {
public:
    [[nodiscard]] virtual bool available() const = 0;  // on this device
    [[nodiscard]] virtual bool IsLoggedIn() const = 0;
    [[nodiscard]] bool canLogin() const { return available() && !IsLoggedIn(); }
    virtual void Login() = 0;  // the answer comes later, if the player doesn't think better of it
};

class FacebookManager : public SignInService {
public:
    virtual void Logout() = 0;          // at once
    Event<const std::string&> OnLogin;  // with the access token
};

class GoogleManager : public SignInService {
public:
    void Login() override {
        if (!IsLoggedIn()) SignIn();
    }
    virtual void SignIn() = 0;
    virtual void SignOut() = 0;  // this, too, is done when the change is told
    Event<> OnConnectionChange;
};

// For devices without such a service: nobody ever gets in.
class NoFacebook : public FacebookManager {
public:
    [[nodiscard]] bool available() const override { return false; }
    [[nodiscard]] bool IsLoggedIn() const override { return false; }
    void Login() override {}
    void Logout() override {}
};
class NoGoogle : public GoogleManager {
public:
    [[nodiscard]] bool available() const override { return false; }
    [[nodiscard]] bool IsLoggedIn() const override { return false; }
    void SignIn() override {}
    void SignOut() override {}
};
