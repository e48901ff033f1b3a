#pragma once

#include "base/Event.h"
#include "files/Files.h"
#include "time/Clock.h"

#include <string>
#include <string_view>
#include <utility>

// A service where players sign in, so that their progress isn't kept on this device alone.
class SignInService : public Tracked {
public:
    [[nodiscard]] virtual bool available() const = 0;  // on this device
    [[nodiscard]] virtual bool IsLoggedIn() const = 0;
    [[nodiscard]] bool canLogin() const { return available() && !IsLoggedIn(); }
    virtual void Login() = 0;  // the answer comes later, or never if the player gives up
};

// Signs in to the games service through the program that hosts the game on a phone. That program tells later,
// by messages, how it went.
class GoogleManager : public SignInService {
public:
    void Init(bool permissionGranted) {  // signs in again without asking the player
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

// Players sign in to Apple outside of the game. The program for such a phone makes this object from what the
// sign-in has stored: the player's id in the game's folder, and his token in the device's protected store.
class AppleSignInManager : public Tracked {
public:
    AppleSignInManager(const Path& folder, std::string token)
        : m_appleId(readTextFile(folder / "appleid.txt").value_or("")),
          m_token(std::move(token)),
          m_loggedIn(!m_appleId.empty() || !m_token.empty()) {}

    [[nodiscard]] const std::string& getAppleId() const { return m_appleId; }
    [[nodiscard]] const std::string& getAppleToken() const { return m_token; }
    [[nodiscard]] bool IsLoggedIn() const { return m_loggedIn; }
    void SetLoginResult(bool value) {
        if (std::exchange(m_loggedIn, value) != value) OnConnectionChange();
    }
    Event<> OnConnectionChange;  // the player has signed in or out while the game runs

    // Shows or hides Apple's button. The button is the phone's own, and lies over the game's picture.
    void SetShow(bool visible) {
        if (std::exchange(m_isVisible, visible) != visible) OnAlphaSet(visible ? 1.f : 0.f, DURATION);
    }
    Event<float, Seconds> OnAlphaSet;  // the opacity to fade to, and how long that takes

private:
    static constexpr Seconds DURATION = 0.2;
    std::string m_appleId, m_token;
    bool m_loggedIn, m_isVisible = false;
};

// For devices without such a service: nobody is ever signed in.
class NoGoogle : public GoogleManager {
public:
    [[nodiscard]] bool available() const override { return false; }

protected:
    std::string callHost(std::string_view) override { return {}; }
};
