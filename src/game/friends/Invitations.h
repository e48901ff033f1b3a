#pragma once

#include "Feature.h"

// Links by which players invite others. Whoever follows a link becomes a friend of its sender.
class Invitations : public Service {
public:
    explicit Invitations(Program& program) : m_program(program) {}

    void invite();  // makes a link and shares it; does nothing while one is being made
    void listen();  // from now on handles followed links, also those that have waited
    [[nodiscard]] bool waits() const { return !m_followed.empty(); }
    Event<> OnWait;

    Event<> OnInvite;  // the player wants to send a link
    // The player has come to the game by a friend's link. Tells the friend's id and his platform.
    Event<const std::string&, const std::string&> OnInstalledByFriend;

    // The value that a link has under this name, if any. Several values are joined by commas.
    static std::optional<std::string> valueIn(std::string_view link, std::string_view name);

private:
    void begin(Heart& game) override;
    void share(const std::string& link);
    void take();
    void onDynamicLink(const std::string& link);
    void befriend();
    void handleFriendAdd(bool success);

    Program& m_program;
    bool m_invited = false, m_listens = false;  // false again in each new game
    bool m_runNoted = false;
    std::vector<std::string> m_followed;  // links that the player followed before anybody listened
    std::optional<int> m_inviter;         // kept until the server knows the player
};
