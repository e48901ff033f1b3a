#include "settings/PrivacyText.h"

#include "Engine.h"
#include "Feature.h"

void PrivacyText::wake() {
    const Heart* const game = Heart::of(scene());
    const auto learnsOfPlayer = [&](const char* server) {
        return game && !game->engine.settings.server(server).empty();
    };
    constexpr const char* servers[] = {"game", "backOffice", "prediction", "push"};
    if (std::ranges::any_of(servers, learnsOfPlayer) != whenSent) object().setActive(false);
}
