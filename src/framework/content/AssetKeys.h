/*
 * Spells out, as compile-time constants, the exact strings by which code finds things in the
 * packs, and fixes how the islands are counted and which regions belong to each. Most entries are
 * paths that begin with "Assets/Bundles/". AssetManager looks such a key up in an opened pack, so
 * a misspelt one builds without complaint and only gives nothing, with a report, when it is asked
 * for. None begins with "Assets/Bundles/specialOffers/", so AssetManager::instantiate looks for
 * them in the common pack. The arrays are chosen from by index and differ in length.
 */
#pragma once

#include <array>
#include <string>
#include <string_view>

// The keys of templates and texts that code asks for, and names that it looks for in the scene.
// clang-format off
inline constexpr std::string_view BUTTON_INFINITE_BOOSTERS = "Assets/Bundles/popup/PlayPopup/ButtonInfiniteBoosters";
// A popup's open name is made from the part behind the last slash, here
// "playPopupLegendary(Clone)". AssetManager::OpenPopup refuses a second popup of the same name, so
// popups that may be open together need different last parts, even if their folders differ.
inline constexpr std::string_view LEGENDARY_ARENA_INTRO_LEVEL_POPUP = "Assets/Bundles/popup/PlayPopup/playPopupLegendary";
inline constexpr std::string_view ALL_GOLAS_COMPLETED_LEGENDARY = "Assets/Bundles/popup/AllGolasComplitedLegendary";
inline constexpr std::string_view OUT_OF_MOVE_LEGENDARY = "Assets/Bundles/popup/OutOfMoves/OutOfMovesLegendary";
inline constexpr std::string_view OUT_OF_LIVES_POPUP = "Assets/Bundles/popup/OutofLivesV2";
// The "New3" is part of the key, and so of the open popup's name, "WinPopupNew3(Clone)". Build
// that name with AssetManager::instanceName instead of writing it out, or it no longer matches
// once this key changes.
inline constexpr std::string_view WIN_POPUP = "Assets/Bundles/popup/WinPopupNew3";
inline constexpr std::string_view WIN_POPUP_LEGENDARY = "Assets/Bundles/popup/WinPopupLegendary2";
inline constexpr std::string_view REWARD = "Assets/Bundles/popup/Reward";
inline constexpr std::string_view PLACEMENT_REWARD = "Assets/Bundles/popup/Reward2";
inline constexpr std::string_view QUIT_POPUP = "Assets/Bundles/popup/Quit";
inline constexpr std::string_view STARS_LOOP_POPUP = "Assets/Bundles/popup/EarnStarsInfo";
inline constexpr std::string_view LEVEL_OBJECTIVE_POPUP = "Assets/Bundles/popup/Level_Objective_Animation";
inline constexpr std::string_view CANVAS_LOADING_BETWEEN_LEVELS = "Assets/Bundles/popup/CanvasLoadingBetweenLevels";
inline constexpr std::string_view LOGIN_OPTIONS_POPUP = "Assets/Bundles/popup/LoginOptions";
inline constexpr std::string_view SETTINGS_POPUP = "Assets/Bundles/popup/Settings";
inline constexpr std::string_view SUPPORT_POPUP = "Assets/Bundles/popup/Support";
// Ends in QuitLegendary, while END_GAME_LEGENDARY_EVENT ends in LegendaryQuit. These are two keys
// with two open names, so neither popup keeps the other from opening.
inline constexpr std::string_view END_GAME_LEGENDARY_POPUP = "Assets/Bundles/popup/Quit/QuitLegendary";
inline constexpr std::string_view RUNNING_LOW_ONGOLD = "Assets/Bundles/popup/popupElements/RunningLowOnGold";
inline constexpr std::string_view CONNECTION_LOST_POPUP_BUNDLES = "Assets/Bundles/popup/ConnectionLost_bundles";
inline constexpr std::string_view END_GAME_CLUB_CHEST_EVENT = "Assets/Bundles/popup/Quit/QuitEvents/ClubQuit";
inline constexpr std::string_view END_GAME_BOOSTER_EVENT = "Assets/Bundles/popup/Quit/QuitEvents/ConcertEventQuit";
inline constexpr std::string_view END_GAME_LEGENDARY_EVENT = "Assets/Bundles/popup/Quit/QuitEvents/LegendaryQuit";
inline constexpr std::string_view END_GAME_RAINBOW_EVENT = "Assets/Bundles/popup/Quit/QuitEvents/RainbowQuit";
inline constexpr std::string_view END_GAME_RELIC_HUNT_EVENT = "Assets/Bundles/popup/Quit/QuitEvents/RelicQuit";
inline constexpr std::string_view END_GAME_WIN_STREAK_EVENT = "Assets/Bundles/popup/Quit/QuitEvents/TreasureHuntQuit";
inline constexpr std::string_view CHALLENGE_PRE_LEVEL_PURCHASE = "Assets/Bundles/popup/Shop/BoosterPack02/InfinityBoosterPlayPopupHolder";
inline constexpr std::string_view CircleLoading = "Assets/Bundles/popup/CircleLoading";
inline constexpr std::string_view DETONATE_RAINBOW = "Assets/Bundles/Quest/TutorialBlocker/CanvasDetonateRainbow";
inline constexpr std::string_view QUORB_STREAK_REWARD = "Assets/Bundles/popup/RewardWinStreak";
inline constexpr std::string_view WIN_STREAK_INFO_POPUP = "Assets/Bundles/popup/WinStreakGuide";
inline constexpr std::string_view INFINITE_LIFE_INFO_POPUP = "Assets/Bundles/popup/popupElements/SmoothieGuide";
inline constexpr std::string_view EVENT_20_MARKS_INFO_POPUP = "Assets/Bundles/popup/20Marks/20MarksGuide";
inline constexpr std::string_view ISLANDS_MAP_POPUP = "Assets/Bundles/popup/MapPopup";
inline constexpr std::string_view LOADING_MAP_POPUP = "Assets/Bundles/popup/LoadingMap";
inline constexpr std::string_view RAINBOW_EVENT_OUT_OF_MOVES = "Assets/Bundles/popup/OutOfMoves/OutOfMovesEvents/RainbowOutOfMoves";
inline constexpr std::string_view CLUB_FLYING_MESSAGE = "Assets/Bundles/popup/Club/GenericMessage";
inline constexpr std::string_view CLUB_EVENT_EVENT_OUT_OF_MOVES = "Assets/Bundles/popup/OutOfMoves/OutOfMovesEvents/ClubOutOfMoves";
inline constexpr std::string_view RELIC_HUNTER_EVENT_OUT_OF_MOVES = "Assets/Bundles/popup/OutOfMoves/OutOfMovesEvents/RelicOutOfMoves";
inline constexpr std::string_view FLOWER_EVENT_OUT_OF_FLOWERS = "Assets/Bundles/popup/FlowerEvent/Refillflowers";
inline constexpr std::string_view FLOWER_EVENT_PURCHAASE_CONFIRMATION = "Assets/Bundles/popup/FlowerEvent/FlowersConfirmation";
inline constexpr std::string_view FLOWER_EVENT_WELLCOME_BACK = "Assets/Bundles/popup/FlowerEvent/FlowerWelcomeback";
inline constexpr std::string_view FLOWER_EVENT_OUT_OF_MOVES = "Assets/Bundles/popup/OutOfMoves/OutOfMovesEvents/FlowerOutOfMoves";
inline constexpr std::string_view FLOWER_EVENT_END_GAME = "Assets/Bundles/popup/Quit/QuitEvents/FlowerQuit";
inline constexpr std::string_view LEAGUE_EVENT_OUT_OF_MOVES = "Assets/Bundles/popup/OutOfMoves/OutOfMovesEvents/ConcertEventOutOfMoves";
inline constexpr std::string_view VESPER_CAVERN_GUIDE_POPUP = "Assets/Bundles/popup/VesperCavern/VesperCavernGuide";
inline constexpr std::string_view VESPER_CAVERN_OUT_OF_LANTERNS_POPUP = "Assets/Bundles/popup/VesperCavern/OutOfLanterns";
inline constexpr std::string_view VESPER_CAVERN_OUT_OF_MOVES = "Assets/Bundles/popup/VesperCavern/OutOfMovesVesperCaverns";
inline constexpr std::string_view VESPER_CAVERN_QUIT = "Assets/Bundles/popup/VesperCavern/QuitVesperCaverns";
inline constexpr std::string_view MORE_LEVELS_COMING_SOON = "Assets/Bundles/popup/MoreLevelsComingSoonLegendary";
inline constexpr std::string_view MORE_QUEST_COMING_SOON = "Assets/Bundles/popup/MoreQuestComingSoonLegendary";
inline constexpr std::string_view MORE_QUEST_AND_QUEST_COMING_SOON = "Assets/Bundles/popup/MoreQuest&LevelsComingSoonLegendary";
inline constexpr std::string_view LEGENDARY_ARENA_EVENT_OUT_OF_MOVES = "Assets/Bundles/popup/OutOfMoves/OutOfMovesEvents/LegendaryOutOfMoves";
inline constexpr std::string_view DARK_AREA_PANEL = "Assets/Bundles/CoreTutorial/DarkAreaPanel";
inline constexpr std::string_view PICKAXE_TAP = "Assets/Bundles/CoreTutorial/PickAxe_Tap";
inline constexpr std::string_view LEGENDARY_SHOVEL_TAP = "Assets/Bundles/CoreTutorial/LegendaryShovel_Tap";
inline constexpr std::string_view HELP_BOOSTER_BOMBS_3X = "Assets/Bundles/popup/UseBuyBoosters/UseBoosterDoubleBomb";
inline constexpr std::string_view HELP_BOOSTER_CHIBI_3X = "Assets/Bundles/popup/UseBuyBoosters/UseBoosterChibi";
inline constexpr std::string_view HELP_BOOSTER_CHIBI_ROCKET_3X = "Assets/Bundles/popup/UseBuyBoosters/UseBoosterRocketChibi";
inline constexpr std::string_view BUY_BOOSTER_BOMBS = "Assets/Bundles/popup/UseBuyBoosters/BuyBooster2Bombs2";
inline constexpr std::string_view SECONDS = "Assets/Bundles/popup/popupElements/30sec";
inline constexpr std::string_view MOVES5 = "Assets/Bundles/popup/OutOfMoves/MovesIcon/5Moves";
inline constexpr std::string_view MOVES15 = "Assets/Bundles/popup/OutOfMoves/MovesIcon/15Moves";
inline constexpr std::string_view MOVES50 = "Assets/Bundles/popup/OutOfMoves/MovesIcon/50Moves";
// The keys from Boosters01 to Boosters06 differ only in their last digit. A wrong digit in that
// range still gives a key of this list, so no missing asset would be reported, and only the
// picture would be another.
inline constexpr std::string_view ROCKET_CHIBI_BOMBX2 = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters01";
inline constexpr std::string_view ROCKET_TNT = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters02";
inline constexpr std::string_view CHIBI_TNT_TNT = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters03";
inline constexpr std::string_view BOMBX2 = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters04";
inline constexpr std::string_view ROCKET_PICKAXE = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters05";
inline constexpr std::string_view ROCKET_CHIBI = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters06";
inline constexpr std::string_view CanvasBuble = "Assets/Bundles/Quest/CanvasBuble";
inline constexpr std::string_view AreaExplorationTip = "Assets/Bundles/Quest/AreaExplorationTip";
inline constexpr std::string_view CanvasChangeItem = "Assets/Bundles/Quest/CanvasChangeItem";
inline constexpr std::string_view CanvasInventory = "Assets/Bundles/Quest/questStripes/InventoryInfo";
inline constexpr std::string_view META_GAME_UI = "Assets/Bundles/metagameui/MetaGameUIv4";
inline constexpr std::string_view CANVAS_TIMER = "Assets/Bundles/metagameui/CanvasTimer_v2";
inline constexpr std::string_view QUORB = "Assets/Bundles/levelui/Quorb";
inline constexpr std::string_view RESOURCE_PROVIDER = "Assets/Bundles/resourceprovider/ResourceProvider";
// Three layouts have two keys each, one of them with "Ipad" before the last part: LevelUI, MainLUI
// and LevelUILegendary. The caller has to choose, since AssetManager doesn't try the other key
// when one is missing.
inline constexpr std::string_view LEVEL_UI = "Assets/Bundles/levelui/LevelUI";
inline constexpr std::string_view LEVEL_UI_IPAD = "Assets/Bundles/levelui/IpadLevelUI";
inline constexpr std::string_view LEVEL_MAIN_UI_IPAD = "Assets/Bundles/levelui/IpadMainLUI";
inline constexpr std::string_view LEVEL_MAIN_UI = "Assets/Bundles/levelui/MainLUI";
inline constexpr std::string_view LEVEL_CAMERA = "Assets/Bundles/cameras/LevelCamera";
inline constexpr std::string_view LE_CAMERA = "LECamera";
inline constexpr std::string_view IPAD_LEVEL_UI_LEGENDARY = "Assets/Bundles/levelui/IpadLevelUILegendary";
inline constexpr std::string_view LEVEL_UI_LEGENDARY = "Assets/Bundles/levelui/LevelUILegendary";
// AssetManager::Init reads the resource of this name through a constant of its own in
// AssetManager.cpp, so a new name has to be entered in both places.
inline constexpr std::string_view ASSET_BUNDLES_CFG = "AssetBundlesCfg";
inline constexpr std::string_view DOWNLOADING_BUNDLES_TEXT = "Downloading additional content...";
// Because the key ends in ".json", AssetManager would compare a downloaded text for it with the
// built-in one, and refuse it if values that both have differ in kind.
inline constexpr std::string_view PIECES_NAMES_AND_TUTOTIAL_TEXT = "Assets/Bundles/ItemsNamesAndTutorialText.json";
inline constexpr std::string_view MAIN_CAMERA_NAME = "MainCamera";
// A bare name, unlike LEVEL_CAMERA, which is a whole key that ends in the same word. The two can't
// stand in for each other.
inline constexpr std::string_view LEVEL_CAMERA_NAME = "LevelCamera";
inline constexpr std::string_view REGIONS_HOLDER = "RegionsHolder";
// AssetManager writes this name out itself, both for the check of the offers' zip and for the
// bundle that it opens from there. The strings have to change together.
inline constexpr std::string_view SPECIAL_OFFER_ASSET_BUDNLE = "special_offers.uab";
inline constexpr std::string_view SPECIAL_OFFER_GAME_EVENTS_SCHEDULE = "SpecialOffers_GameEventsSchedule.json";
inline constexpr std::string_view SPECIAL_OFFER_JSON = "SpecialOffers_SpecialOffers.json";
// The second and third entries are the same key. Indexes 1 and 2 therefore give the same popup
// under the same open name, "playPopupHard(Clone)", and while one is open the other can't be
// opened.
inline constexpr std::array<std::string_view, 3> INTRO_LEVEL_POPUP = {
    "Assets/Bundles/popup/PlayPopup/playPopupRegular",
    "Assets/Bundles/popup/PlayPopup/playPopupHard",
    "Assets/Bundles/popup/PlayPopup/playPopupHard"};
inline constexpr std::array<std::string_view, 3> ALL_GOLAS_COMPLITED = {
    "Assets/Bundles/popup/AllGolasComplited",
    "Assets/Bundles/popup/AllGolasComplitedHard",
    "Assets/Bundles/popup/AllGolasComplitedSuperHard"};
// Has two entries where INTRO_LEVEL_POPUP and ALL_GOLAS_COMPLITED have three. An index that is
// valid for those has to be brought down to 0 or 1 first, since 2 would read past the end.
inline constexpr std::array<std::string_view, 2> OUT_OF_MOVE_TIME = {
    "Assets/Bundles/popup/OutOfMoves/OutOfMovesRegular",
    "Assets/Bundles/popup/OutOfMoves/OutOfMovesHard"};
// Only index 0 exists.
inline constexpr std::array<std::string_view, 1> DEROV_OUT_OF_MOVE = {
    "Assets/Bundles/popup/OutOfMoves/OutOfMovesEvents/TreasureHuntOutOfMoves"};
inline constexpr std::array<std::string_view, 3> DEROV_END_GAME = {
    "Assets/Bundles/popup/popupElements/DerovSurprisedEndGame",
    "Assets/Bundles/popup/popupElements/DerovSurprisedHardEndGame",
    "Assets/Bundles/popup/popupElements/DerovSurprisedSuperHardEndGame"};
// Two entries again, although DEROV_END_GAME above has three, so one index can't serve both
// without a limit.
inline constexpr std::array<std::string_view, 2> END_GAME_POPUP = {
    "Assets/Bundles/popup/Quit/QuitRegular",
    "Assets/Bundles/popup/Quit/QuitHard"};
inline constexpr std::array<std::string_view, 3> VESPER_CAVERN_PILLARS = {
    "Assets/Bundles/popup/VesperCavern/SpecialEventVesperCavernPillarA",
    "Assets/Bundles/popup/VesperCavern/SpecialEventVesperCavernPillarB",
    "Assets/Bundles/popup/VesperCavern/SpecialEventVesperCavernPillarC"};
// clang-format on

// Islands are numbered from 1. Each has a pack of decorations and two of items.
inline constexpr int islandCount = 5;
// The order of the three names is a rule: AssetManager::LoadIslandBundlesFiles assigns them by
// position to the decorations, the items and the items' entrances. Swapped names would still open,
// but keys would then be looked up in the wrong pack.
std::array<std::string, 3> islandBundles(int island);
// The templates of its regions.
struct RegionRange {
    // Both ends belong to the range: {12, 12} is one region, not none.
    int first, last;
};
// Islands count from 1 and this table from 0, so island 2 is at index 1, with the regions 6 to 8.
// The ranges follow each other without gaps or overlaps, and together cover the 15 regions from 0
// to 14. A new island needs a row here and a higher islandCount.
inline constexpr RegionRange REGIONS_BY_ISLANDS[islandCount] = {{0, 5}, {6, 8}, {9, 11}, {12, 12}, {13, 14}};
// Takes the number that runs on across all islands, as in the table above: the first region of
// island 3 is 9, not 0.
std::string regionTemplate(int region);
