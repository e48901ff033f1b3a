#include "level/WinPopupController.h"

#include "Feature.h"
#include "LevelMoments.h"
#include "level/LevelManager.h"
#include "player/ids/LeagueIds.h"
#include "player/ids/LevelIds.h"
#include "player/ids/StoryIds.h"
#include "scene/Scene.h"
#include "ui/Text.h"
#include "widgets/Parts.h"
#include "widgets/WhiteboardBindings.h"

#include <algorithm>

using enum WhiteboardPredefinedId;

namespace {

struct Friend {
    std::string_view name;  // of the popup's part that shows this friend
    // After this quest the player has surely met the friend, whatever the order of the chapter's quests.
    int metBy = 0;
};
constexpr Friend friends[] = {{"Nela"}, {"Otto"}, {"Stonemason", 210010}, {"Seal", 310010}, {"Teo", 410010},
    {"Grandma", 620010}, {"Ida", 920010}, {"Grandpa", 1150220}};

}  // namespace

void WinPopupController::wake() {
    AutoDestroy = false;
    const LevelManager* level = LevelManager::of(scene());
    if (!level) return;
    if (Text* coins = object().find<Text>("Panel/TextCoinsReward"))
        coins->setText(fmt::format("+{}", level->getCurrentCoinsReward()));
    else
        logError("Panel/TextCoinsReward not found");
    const Whiteboard& player = level->game().whiteboard;
    const int stars = player.valueOf(STARS) - player.valueOf(STARS_REWARD);
    if (Text* amount = object().find<Text>("Panel/Stars/Amount")) amount->setText(fmt::format("+{}", stars));
    showPart(object(), "Panel/Star", stars < 2);
    for (const char* part : {"Panel/TwoStars", "Flight/SecondStar"}) showPart(object(), part, stars >= 2);
    inviteFriend(player);
}

// Shows a friend who is glad with the player: one whom he has met, and another one after each level.
void WinPopupController::inviteFriend(const Whiteboard& player) const {
    const int lastQuest = player.valueOf(LAST_COMPLETED_QUEST_ID);
    const auto met =
        std::ranges::count_if(friends, [&](const Friend& each) { return each.metBy <= lastQuest; });
    const Friend& glad = friends[player.valueOf(CURRENT_LEVEL) % met];
    for (const Friend& each : friends) showPart(object(), each.name, &each == &glad);
}

void WinPopupController::OnButtonContinueClick() {
    Heart* game = Heart::of(scene());
    if (!game || !answer()) return;
    for (const Ref<SceneObject>& each : objects)
        if (each) each->setActive(true);
    // Now the counters run up to what was paid when the level was won.
    game->whiteboard.GetData(COINS_REWARD)->SetValue(game->whiteboard.valueOf(COINS));
    game->whiteboard.GetData(STARS_REWARD)->SetValue(game->whiteboard.valueOf(STARS));
    leaveAfter(DelayedTime);
}

void WinPopupController::leaveAfter(float seconds) {
    scene().tweens().call(
        seconds,
        [this] {
            LevelManager* const level = LevelManager::of(scene());
            if (!level) return OnClosePopup();
            level->game().levelMoments.beforeIsland(*this, [this, level] {
                OnClosePopup();
                level->BackFromLevelToMeta();
            });
        },
        this);
}

void WinPopupControllerLegendary::wake() {
    AutoDestroy = false;
    const LevelManager* level = LevelManager::of(scene());
    if (!level) return;
    const int won = level->GetGoldCups();
    for (int cups = 1; cups <= 4; ++cups)
        if (SceneObject* holder = object().find(fmt::format("Panel/holderFor{}", cups)))
            holder->setActive(cups == won);
    Whiteboard& whiteboard = level->game().whiteboard;
    whiteboard.GetData(GOLD_CUPS_REWARD)->SetValue(whiteboard.valueOf(GOLD_CUPS) - won);
}

void WinPopupControllerLegendary::OnButtonContinueClick() {
    Heart* game = Heart::of(scene());
    if (!game || !answer()) return;
    const auto flight = static_cast<float>(playMotions(object(), "01move", SceneObject::Which::activeOnly));
    if (auto* counter = object().getBelow<WhiteboardTimedTextValue>()) counter->timeChange = flight;
    game->whiteboard.GetData(GOLD_CUPS_REWARD)->SetValue(game->whiteboard.valueOf(GOLD_CUPS));
    leaveAfter(flight + 1);
}
