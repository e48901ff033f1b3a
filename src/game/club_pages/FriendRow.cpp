#include "club_pages/FriendRow.h"

#include "Engine.h"
#include "Feature.h"
#include "club_pages/ClubCard.h"
#include "clubs/Clubs.h"
#include "friends/FriendPictures.h"
#include "friends/Friends.h"
#include "friends/PlayTogetherManager.h"
#include "platform/DeviceServices.h"
#include "text/Text.h"
#include "ui/Image.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

bool fillSender(Heart& game, const SceneObject& row, const Sender& who) {
    constexpr std::size_t mostLetters = 20;
    const Friend* const known = game.feature<Friends>()->find(who.playerId);
    const auto* there = known ? game.engine.scene.shared<DeviceServices>().facebookManager->getFriendDataByID(
                                    known->fbId.value_or(""))
                              : nullptr;
    writePart(row, "TextClubName", personsName(there ? there->name : who.name, mostLetters));
    const Asset<Sprite> face = game.feature<FriendPictures>()->find(there ? there->photo_url : who.picture);
    if (const SceneObject* shown = row.findBelow("Face")) shown->need<Image>("Picture").setShownInstead(face);
    return face != nullptr;
}

void fillFriend(Heart& game, const SceneObject& row, const Friend& one, std::size_t place) {
    const auto* there =
        game.engine.scene.shared<DeviceServices>().facebookManager->getFriendDataByID(one.fbId.value_or(""));
    const auto& games = *game.feature<PlayTogetherManager>();
    const auto& players = games.friends();
    const std::string pgsId = one.pgsId.value_or("");
    const auto player = std::ranges::find(players, pgsId, &PlayTogetherManager::PGSProfile::id);
    const bool plays = player != players.end();
    const std::string name = plainText(one.playerName, 20);
    const std::string other = plainText(there ? there->name : plays ? player->userName : "", 24);
    writePart(row, "NickName", personsName(name.empty() ? other : name));
    writePart(row, "FacebookName", other);
    showPart(row, "FacebookName", !name.empty() && !other.empty() && name != other);
    Asset<Sprite> face = game.feature<FriendPictures>()->find(there   ? there->photo_url
                                                              : plays ? player->AvatarURL
                                                                      : "");
    row.need("Face").need<Image>("Picture").setShownInstead(std::move(face));
    showPart(row, "PGSIcon", games.IsEnabled() && !pgsId.empty());

    writePart(row, "TextPlaceNumber", std::to_string(place + 1));
    writePart(row, "TextLevelNumber", std::to_string(one.level));
    writePart(row, "cupIcon", withThousands(one.cups));
    showPart(row, "cupIcon", one.cups > 0);
    showPart(row, "Club", one.clubId != Clubs::noClub);
    writePart(row, "TextClubName", clubsName(one.clubName, 20));
    ClubCard::SetClubIcon(game.assetManager, one.clubIcon, row.findBelow("ClubIconHolder"));
}

bool pressedProfile(Heart& game, const Friend& one, std::string_view button) {
    if (button != "PGSIcon") return false;
    game.feature<PlayTogetherManager>()->ShowProfile(one.pgsId.value_or(""));
    return true;
}
