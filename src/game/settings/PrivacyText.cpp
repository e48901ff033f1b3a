#include "settings/PrivacyText.h"

#include "Engine.h"
#include "Feature.h"
#include "web/ThisMachine.h"

void PrivacyText::wake() {
    const Heart* const game = Heart::of(scene());
    const auto learnsOfPlayer = [&](const char* server) {
        const std::string address = game ? game->engine.settings.server(server) : "";
        return !address.empty() && !isOnThisMachine(address);
    };
    constexpr const char* servers[] = {"game", "backOffice", "prediction", "push"};
    // `LocalCrashReports` keeps reports and statistics on this machine. Any other class sends them
    // to a service.
    const CrashReports* const reports = game ? &game->engine.crashes : nullptr;
    const bool service = reports && !dynamic_cast<const LocalCrashReports*>(reports);
    const bool sent = service || std::ranges::any_of(servers, learnsOfPlayer);
    if (sent != whenSent) object().setActive(false);
}
