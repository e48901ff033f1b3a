#pragma once

#include "Feature.h"
#include "platform/DeviceServices.h"

// The player's friends on the games service. The program that hosts the game knows them: it is asked to look again now and then,
// sooner where there are few.
class PlayTogetherManager : public Service {
public:
    struct PGSProfile {
        std::string id, userName, AvatarURL;
    };

    explicit PlayTogetherManager(Program& program);

    [[nodiscard]] bool available() const { return services().googleManager->available(); }  // on this device
    [[nodiscard]] bool IsEnabled() const { return m_isEnabled && services().googleManager->IsLoggedIn(); }
    void connect();  // the player wants it: he signs in first, if he hasn't
    void watch();    // each frame in which friends are to be seen

    // None while it isn't enabled.
    [[nodiscard]] const std::vector<PGSProfile>& friends() const { return m_friends; }
    [[nodiscard]] std::optional<std::vector<std::string>> LoadFriendsIds();
    void ShowProfile(const std::string& playerId) { services().host->call("ViewPlayerProfile", playerId); }

    Event<> OnImport;         // the player wants them
    Event<> OnFriendsChange;  // who they are, or whether it is enabled
    Event<> PGSConnectionResult, PGSConnectionDeniedResult;

private:
    void begin(Heart& game) override;
    [[nodiscard]] DeviceServices& services() const;
    void takeMessage(std::string_view message, const std::string& text);
    void handleGoogle();
    void signInAgain();
    void Init();
    void Initialize(bool useIntent);
    void SetEnabled(bool value);
    void UpdatePGSFriends(bool useIntent);
    void readFriends();

    Program& m_program;
    bool m_isEnabled = false, m_wantsToConnect = false;
    std::string PGSid;  // the player's own
    std::vector<PGSProfile> m_friends;
    int m_lastPGSRequest = 0, m_lastPGSCheck = 0, m_adaptableWaitTime = 15;
};
