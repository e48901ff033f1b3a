#pragma once

#include "platform/DeviceServices.h"

#include <map>

// A social network that gives the answers which a test has written down, and lets the player in when the test
// says so.
struct ScriptedNetwork : SocialNetwork {
    // Makes a scripted network the social network of this device.
    static ScriptedNetwork& on(DeviceServices& services) {
        auto network = std::make_unique<ScriptedNetwork>();
        ScriptedNetwork& known = *network;
        services.facebookManager = std::make_unique<FacebookManager>(std::move(network));
        return known;
    }

    std::map<std::string, std::string> answers;  // by the part of the path before "?"; other requests fail
    std::vector<std::string> asked, removed;
    std::vector<AppRequest> sent;
    std::string answerToSent = R"({"request": "77", "to": "f1,f9"})";
    int logins = 0;
    bool loggedIn = false;

    void answerLogin(bool lets = true) {
        loggedIn = lets;
        if (m_login) m_login({.text = "", .cancelled = !lets});
    }

    [[nodiscard]] bool available() const override { return true; }
    void Init(std::function<void()> begun) override { begun(); }
    [[nodiscard]] bool IsLoggedIn() const override { return loggedIn; }
    [[nodiscard]] std::string accessToken() const override { return "token"; }
    void LogIn(const std::vector<std::string>&, Answered answered) override {
        ++logins;
        m_login = std::move(answered);
    }
    void LogOut() override { loggedIn = false; }
    void get(const std::string& path, Answered answered) override {
        asked.push_back(path);
        const auto found = answers.find(path.substr(1, path.find('?') - 1));
        answered(found == answers.end() ? Answer{.text = "", .error = "no answer"} : Answer{found->second});
    }
    void remove(const std::string& path, Answered answered) override {
        removed.push_back(path);
        answered({});
    }
    void send(const AppRequest& request, Answered answered) override {
        sent.push_back(request);
        answered({answerToSent});
    }

private:
    Answered m_login;
};
