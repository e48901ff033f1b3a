#include "club_pages/ClubPage.h"

#include "Feature.h"
#include "club_pages/ClubsManager.h"

Heart& ClubPage::game() const { return *Heart::of(scene()); }
ClubsManager& ClubPage::manager() const { return *game().feature<ClubsManager>(); }
Clubs::Clubs& ClubPage::clubs() const { return *game().feature<Clubs::Clubs>(); }

void ClubPage::wake() {
    const Heart* game = Heart::of(scene());
    if (game && game->feature<ClubsManager>()) begin();
}

void ClubPage::answer(std::vector<ButtonForwarder::Answer> buttons) {
    if (auto* forwarder = object().get<ButtonForwarder>()) forwarder->answer(*this, std::move(buttons));
}
