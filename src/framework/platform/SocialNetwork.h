#pragma once

#include <functional>
#include <string>
#include <vector>

// The social network's own program on a device, as far as the game uses it. Each answer comes once, at once
// or later.
class SocialNetwork {
public:
    struct Answer {
        std::string text, error = {};
        bool cancelled = false;  // by the player
        [[nodiscard]] bool ok() const { return error.empty() && !cancelled; }
    };
    using Answered = std::function<void(const Answer&)>;
    // A message to friends on the network. Without recipients the player chooses them.
    struct AppRequest {
        std::string message;
        std::vector<std::string> to = {};
        std::string data = {}, title = {};
    };

    virtual ~SocialNetwork() = default;
    [[nodiscard]] virtual bool available() const = 0;    // on this device
    virtual void Init(std::function<void()> begun) = 0;  // may find the login of an earlier run
    [[nodiscard]] virtual bool IsLoggedIn() const = 0;
    [[nodiscard]] virtual std::string accessToken() const = 0;
    virtual void LogIn(const std::vector<std::string>& permissions, Answered answered) = 0;
    virtual void LogOut() = 0;
    virtual void get(const std::string& path, Answered answered) = 0;  // the answer is JSON
    virtual void remove(const std::string& path, Answered answered) = 0;
    virtual void send(const AppRequest& request, Answered answered) = 0;
};

// For devices without the network's program: nobody is ever logged in.
class NoSocialNetwork : public SocialNetwork {
public:
    [[nodiscard]] bool available() const override { return false; }
    void Init(std::function<void()> begun) override { begun(); }
    [[nodiscard]] bool IsLoggedIn() const override { return false; }
    [[nodiscard]] std::string accessToken() const override { return {}; }
    void LogIn(const std::vector<std::string>&, Answered answered) override { answered(none); }
    void LogOut() override {}
    void get(const std::string&, Answered answered) override { answered(none); }
    void remove(const std::string&, Answered answered) override { answered(none); }
    void send(const AppRequest&, Answered answered) override { answered(none); }

private:
    inline static const Answer none{.text = "", .error = "not initialised"};
};
