#include "club_pages/ClubCard.h"

#include "content/AssetManager.h"
#include "text/Text.h"
#include "ui/Image.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

#include <numeric>

namespace {

const SceneObject* choice(AssetManager& assets) {
    const Asset<Template> chooser = assets.LoadCommonAsset("Assets/Bundles/popup/Club/SelectClub");
    return chooser ? chooser->root().find("Panel/Badges") : nullptr;
}

}  // namespace

std::vector<std::string> ClubCard::badges(AssetManager& assets) {
    std::vector<std::string> names;
    if (const SceneObject* all = choice(assets))
        for (const auto& badge : all->children()) names.push_back(badge->name());
    return names;
}

void ClubCard::SetClubIcon(AssetManager& assets, std::string_view icon, const SceneObject* holder) {
    Image* const image = holder ? holder->get<Image>() : nullptr;
    const SceneObject* const all = choice(assets);
    if (!image || !all) return;
    const auto badge = std::ranges::find_if(all->children(),
        [&](const auto& each) { return each->name() == (icon.empty() ? "BluePool" : icon); });
    const Image* const picture =
        badge == all->children().end() ? nullptr : (*badge)->template find<Image>("Badge");
    image->setSprite(picture ? picture->sprite() : nullptr);
    image->setEnabled(picture != nullptr);
}

Clubs::ClubDesc ClubCard::descriptionOf(const Clubs::Club& club) {
    return {.id = club.id,
        .helps = std::accumulate(club.helps.begin(), club.helps.end(), 0),
        .icon = club.icon,
        .name = club.name,
        .desc = club.description,
        .privat = club.privat,
        .minLevel = club.minLevel,
        .players = club.players ? static_cast<int>(club.players->size()) : 0,
        .language = club.language};
}

void ClubCard::show(AssetManager& assets, const SceneObject& card, const Clubs::ClubDesc& club) {
    SetClubIcon(assets, club.icon, card.findBelow("BadgeHolder"));
    writePart(card, "TextClubName", clubsName(club.name, 30));
    writePart(card, "TextClubDescription", plainText(club.desc));
    writePart(card, "TextGreenAmount", fillText("{0}/{1}", club.players, MAX_PLAYERS_IN_CLUB));
    writePart(card, "TextHelpNumber", withThousands(club.helps));
}
