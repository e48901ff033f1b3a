#include "templates/NeededParts.h"

#include "common/Sources.h"

#include "scene/SceneObject.h"
#include "text/Text.h"

namespace {

constexpr NeededParts rows[] = {
    {"Quest/Inventory/NothingYet", "PlayButton"},
    {"Quest/QuestPopupV4",
        "ButtonInfo Chapter Content EventContent HolderEvent HolderInventory LegendaryHeader"},
    {"Quest/TutorialBlocker/TutorialBuble", "BubleStage"},
    {"Quest/questStripes/ChallengeHolder", "ButtonInfoChallenge Coins EndsIn ImageHolder NextIn Points"},
    {"kit/Face", "Picture"},
    {"levelui/*LevelUI*", "BoostersMain/BoosterHolder04 BoostersMain/BoosterHolder05"},
    {"levelui/TaskSign", "ImageHolder"},
    {"popup/*EventOpen*", "Panel"},
    {"popup/AdReward", "ButtonAnother TextAmount"},
    {"popup/CanvasChangeName", "ButtonNameChar ButtonNamePet"},
    {"popup/Challenges/ChallengeNotification", "TextHolderAvailble TextHolderProgress"},
    {"popup/Club/Club",
        "ButtonLoading ClubNoInternet HolderFriends HolderLeaderboards HolderLives HolderMessage Tabs"},
    {"popup/Club/Club*Tooltip", "ButtonClose"},
    {"popup/Club/ClubEvent/ClubChestEvent", "TextInternetConnection"},
    {"popup/Club/ClubFriends",
        "BtnMainHolder ConfirmBtn NoFriends RequestOFFShadowBtn3 SendOFFShadowBtn2 SpecialMode"},
    {"popup/Club/ClubHouse", "ClubHouseInfoHeader"},
    {"popup/Club/ClubLeaderboards", "ButtonLocal btnPlayers"},
    {"popup/Club/ClubMessag", "AskButtonOff RoomAboveField WholeRoom"},
    {"popup/Club/CreateNewClub", "BgDescription BgName LevelHolder"},
    {"popup/Club/SearchClub", "Bg"},
    {"popup/Club/SearchClubOpenClub*", "ButtonJoin"},
    {"popup/Club/stripes/ClubFriendToChoose", "Face"},
    {"popup/Club/stripes/ClubInvitedMobileFriend", "Face"},
    {"popup/Club/stripes/ClubUser*MessageLong", "BgMessage"},
    {"popup/Club/stripes/ClubUser*MessageV2", "BgMessage"},
    {"popup/Club/stripes/ClubUserSentMessage", "BgMessage"},
    {"popup/ConcertEvent/BoosterLeaderboardEvent", "TextInternetConnection"},
    {"popup/FlowerEvent/FlowerEvent", "ClubRows MemberRows TextInternetConnection btnClub btnTournament"},
    {"popup/LegendaryLeaderBoard", "TextInternetConnection"},
    {"popup/LocalVideo", "Seconds"},
    {"popup/RainbowEvent/RainbowLeaderboardEvent", "TextInternetConnection"},
    {"popup/RelicHunter/RelicHunterEvent",
        "ClubRows MemberRows TextInternetConnection btnClub btnTournament"},
    {"popup/SeaShellEvent/SeashelEvent", "ClubRows MemberRows TextInternetConnection btnClub btnTournament"},
    {"popup/Shop/BoosterPack02/Challenge", "ButtonRefill boosterHolder"},
    {"popup/Shop/BoostersPacks/*Booster", "ButtonRefill Taken"},
    {"popup/Shop/ConfirmPayment", "BoosterPacks"},
    {"popup/Synchronization", "Confirm"},
    {"popup/VesperCavern/MetaGameVesperCavern", "ButtonPlay Derov"},
    {"popup/VesperCavern/VesperCavernLives",
        "AskButtonOff ButtonAskFriends ButtonBack Buttons CheckPoint Friends FriendsButtonOff Gifts Row"},
    {"popup/popupElements/Bought", "Goods"},
    {"popup/popupElements/BoughtMuch", "Goods More"},
    {"popup/popupElements/SpecialEventInfinity", "Good"},
};

}  // namespace

std::span<const NeededParts> neededParts() { return rows; }

std::vector<std::string> missingParts(std::string_view key, const SceneObject& root) {
    std::vector<std::string> missing;
    for (const auto& [of, parts] : rows)
        if (fitsPattern(key, fmt::format("Assets/Bundles/{}", of)))
            for (const std::string& part : split(parts, ' '))
                if (!root.findPart(part)) missing.push_back(part);
    return missing;
}
