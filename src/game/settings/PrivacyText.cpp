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
    if (std::ranges::any_of(servers, learnsOfPlayer) != whenSent) object().setActive(false);
}
