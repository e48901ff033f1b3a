#pragma once

#include "Feature.h"

// Links by which players invite others. Whoever follows a link becomes a friend of its sender.
class Invitations : public Service {
public:
    explicit Invitations(Program& program);

    void invite();  // makes a link and shares it; does nothing while one is being made
    void listen();  // from now on handles followed links, also those that have waited since an earlier run
    [[nodiscard]] bool waits() const { return !m_listens && !m_followed.empty(); }
    Event<> OnWait;

    Event<> OnInvite;  // the player wants to send a link
    // The player has come to the game by a friend's link. Tells the friend's id and his platform.
    Event<const std::string&, const std::string&> OnInstalledByFriend;

    // The value that a link has under this name, if any. Several values are joined by commas.
    static std::optional<std::string> valueIn(std::string_view link, std::string_view name);

private:
    void begin(Heart& game) override;
    void share(const std::string& link);
    void keep();
    void take();
    void noteInstallation(const std::string& link);
    void forgetFirst();
    void handleFriendAdd(bool success);

    Program& m_program;
    bool m_invited = false, m_listens = false;
    std::vector<std::string> m_followed;  // the links, the oldest first
};
