#pragma once

#include "base/Event.h"

#include <string>
#include <string_view>
#include <utility>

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

// Everything is done by the program that hosts the game on a phone. How it went it tells later, as messages.
class GoogleManager : public SignInService {
public:
    void Init(bool permissionGranted) {  // gets in again, without asking the player
        if (permissionGranted) callHost("ChangeGameSignIn");
        callHost("SilentSignIn");
    }
    [[nodiscard]] bool IsLoggedIn() const override { return m_singedIn; }
    void Login() override {
        if (!IsLoggedIn()) SignIn();
    }
    void SignIn() { callHost("SignIn"); }
    void SignOut() { callHost("SignOut"); }
    [[nodiscard]] std::string GetGoogleIdToken() { return callHost("GetGoogleIdToken"); }

    void SetSignIn(bool value) {
        if (std::exchange(m_singedIn, value) != value) OnConnectionChange();
    }
    void Disconnect() { SetSignIn(false); }
    Event<> OnConnectionChange;

protected:
    virtual std::string callHost(std::string_view function) = 0;

private:
    bool m_singedIn = false;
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

protected:
    std::string callHost(std::string_view) override { return {}; }
};
