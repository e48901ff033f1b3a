#pragma once

#include "Feature.h"

// Links by which players invite others. Who follows one becomes a friend of who has sent it.
class Invitations : public Service {
public:
    explicit Invitations(Program& program) : m_program(program) {}

    void invite();  // makes one and hands it on; nothing while one is being made
    void listen();  // links are taken from now on, and those that have waited for it
    [[nodiscard]] bool waits() const { return !m_followed.empty(); }
    Event<> OnWait;

    Event<> OnInvite;                                                   // the player wants to send one
    Event<const std::string&, const std::string&> OnInstalledByFriend;  // whose it was, and on what he plays

    // What stands in a link under this name; none when it isn't there. Several are joined by commas.
    static std::optional<std::string> valueIn(std::string_view link, std::string_view name);

private:
    void begin(Heart& game) override;
    void share(const std::string& link);
    void take();
    void onDynamicLink(const std::string& link);
    void befriend();
    void handleFriendAdd(bool success);

    Program& m_program;
    bool m_invited = false, m_listens = false;  // in this game
    bool m_runNoted = false;
    std::vector<std::string> m_followed;  // by the player, before anybody listened
    std::optional<int> m_inviter;         // while the server doesn't know the player yet
};
