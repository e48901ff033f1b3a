#pragma once

#include "Feature.h"
#include "platform/DeviceServices.h"

// The player's friends on the games service. The program that hosts the game knows them. It is asked to
// look again from time to time.
class PlayTogetherManager : public Service {
public:
    struct PGSProfile {
        std::string id, userName, AvatarURL;
    };

    explicit PlayTogetherManager(Program& program);

    [[nodiscard]] bool available() const { return services().googleManager->available(); }  // on this device
    [[nodiscard]] bool IsEnabled() const { return m_isEnabled && services().googleManager->IsLoggedIn(); }
    void connect();  // the player wants the service; he signs in first if needed
    void watch();    // called in each frame that shows friends

    // Empty while the service isn't enabled.
    [[nodiscard]] const std::vector<PGSProfile>& friends() const { return m_friends; }
    [[nodiscard]] std::optional<std::vector<std::string>> LoadFriendsIds();
    void ShowProfile(const std::string& playerId) { services().host->call("ViewPlayerProfile", playerId); }

    Event<> OnImport;         // the player wants to have these friends in the game, too
    Event<> OnFriendsChange;  // the friends have changed, or the service was switched on or off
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
    std::string PGSid;  // the player's id on the games service
    std::vector<PGSProfile> m_friends;
    int m_lastPGSRequest = 0, m_lastPGSCheck = 0, m_adaptableWaitTime = 15;
};
