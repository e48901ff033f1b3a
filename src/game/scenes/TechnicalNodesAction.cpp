#include "scenes/TechnicalNodesAction.h"

#include "Feature.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "platform/AudioManager.h"
#include "player/Reasons.h"
#include "player/ids/StoryIds.h"
#include "popups/ButtonForwarder.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/SceneServices.h"
#include "text/Text.h"
#include "ui/Text.h"
#include "widgets/Goods.h"
#include "widgets/LTAnimation.h"
#include "widgets/LocalizationManager.h"

using enum WhiteboardPredefinedId;

struct TechnicalNodesAction::Step {
    std::string_view name;
    void (TechnicalNodesAction::*play)(std::string_view what);
    std::string_view what = {};  // argument for `play`; empty: the rest of the text behind `name`
    bool inAnyCase = false;
};
const TechnicalNodesAction::Step TechnicalNodesAction::steps[] = {
    {"FadeToBlack", &TechnicalNodesAction::showBlackScreen, ""},
    {"SomeTimeLater", &TechnicalNodesAction::showBlackScreen, "Some time later..."},
    {"SomePlaceElse", &TechnicalNodesAction::showBlackScreen, "Meanwhile..."},
    {"HabitatMemory", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/HabitatMemory"},
    {"TerraceMemory", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/TerraceMemory"},
    {"MeadowMap", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/MeadowMap"},
    {"GateSketch", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/GateSketch"},
    {"TornPage", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/TornPage"},
    {"WheelGirl", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/WheelGirl"},
    {"HomeInTheEvening", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/HomeInTheEvening"},
    {"TableForTwo", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/TableForTwo"},
    {"TenthPlate", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/TenthPlate"},
    {"shipBlueprints", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/shipBlueprints"},
    {"Newspaper Cutout", &TechnicalNodesAction::showPicture, "Assets/Bundles/popup/NewsPaper"},
    {"Elixir", &TechnicalNodesAction::showPicture, "Assets/Bundles/Elixir"},
    {"UserNamePopup", &TechnicalNodesAction::askName, "UserNamePopup", true},
    {"SealNamePopup", &TechnicalNodesAction::askName, "SealNamePopup", true},
    {"FlowerNamePopup", &TechnicalNodesAction::askName, "FlowerNamePopup", true},
    {"music ", &TechnicalNodesAction::playMusic},
    {"sound ", &TechnicalNodesAction::playSound},
    {"camera ", &TechnicalNodesAction::lookCloser},
    {"hand ", &TechnicalNodesAction::handOver},
    {"take ", &TechnicalNodesAction::takeInHand},
};

std::vector<std::string_view> TechnicalNodesAction::stepNames() {
    std::vector<std::string_view> names;
    for (const Step& step : steps)
        if (!step.name.ends_with(' ')) names.push_back(step.name);
    return names;
}

// Tables with an amount for each step that gives something. A step that is in one of them is a reward, even
// if another kind of step has its name.
const TechnicalNodesAction::Reward TechnicalNodesAction::rewards[] = {
    {"Assets/Bundles/RewardGoldPopup.json", &TechnicalNodesAction::giveGold},
    {"Assets/Bundles/LiveInside.json", &TechnicalNodesAction::giveLives},
    {"Assets/Bundles/InfiniteLives.json", &TechnicalNodesAction::giveInfiniteLives},
};

std::vector<std::string_view> TechnicalNodesAction::rewardTables() {
    std::vector<std::string_view> tables;
    for (const Reward& reward : rewards) tables.push_back(reward.table);
    return tables;
}

std::optional<int> TechnicalNodesAction::amountIn(const Reward& reward) const {
    using Amounts = std::map<std::string, int>;
    const std::string text = game().assetManager.GetDynamicTextAsset(std::string(reward.table));
    const Amounts amounts = balanceFrom<Amounts>(text).value_or(Amounts());
    const auto found = amounts.find(Cfg);
    return found == amounts.end() ? std::nullopt : std::optional(found->second);
}

void TechnicalNodesAction::doWork() {
    m_begun = true;
    m_preventsSkipping = comesInAnyCase();
    for (const Reward& reward : rewards)
        if (const std::optional<int> amount = amountIn(reward)) return (this->*reward.give)(*amount);
    for (const Step& step : steps)
        if (Cfg == step.name)
            return (this->*step.play)(step.what);
        else if (step.name.ends_with(' ') && Cfg.starts_with(step.name))
            return (this->*step.play)(std::string_view(Cfg).substr(step.name.size()));
    const auto& others = game().feature<SceneServices>()->steps;
    if (const auto other = others.find(Cfg); other != others.end()) return other->second(done());
    logError("Unknown action name : {}", Cfg);
    complete();
}

bool TechnicalNodesAction::comesInAnyCase() const {
    const auto gives = [this](const Reward& reward) { return amountIn(reward).has_value(); };
    const auto step = std::ranges::find(steps, Cfg, &Step::name);
    return (step != std::end(steps) && step->inAnyCase) ||
           game().feature<SceneServices>()->steps.contains(Cfg) || std::ranges::any_of(rewards, gives);
}

void TechnicalNodesAction::doSkip() {
    if (!comesInAnyCase())
        complete();
    else if (!m_begun)
        doWork();
}

// ---- Steps --------------------------------------------------------------------------------------

void TechnicalNodesAction::showPicture(std::string_view asset) {
    SceneObject* picture = openUI(asset);
    if (!picture) return complete();
    auto* buttons = picture->get<ButtonForwarder>();
    if (!buttons) buttons = &picture->add<ButtonForwarder>();
    buttons->OnButtonClicked.connect(*this, [this](const std::string&) { complete(); });
}

void TechnicalNodesAction::askName(std::string_view which) {
    game().progressMade("ShowNamePopup", which);
    if (!openUI("Assets/Bundles/popup/CanvasInsertName")) return complete();
    m_name = std::make_unique<InsertNamePopup>(game(), *m_ui, std::string(which), false);
    m_name->OnInsertNameCompleteHandler.connect(*this, [this] {
        game().progressMade("NamePopupClosed", "");
        complete();
    });
    m_name->OnCloseButton.connect(*this, [this] { complete(); });
}

void TechnicalNodesAction::playMusic(std::string_view track) {
    game().feature<AudioManager>()->switchBgMusic(track);
    complete();
}

void TechnicalNodesAction::playSound(std::string_view sound) {
    game().feature<AudioManager>()->getSoundsProvider().play("sounds/" + std::string(sound));
    complete();
}

// Moves the camera closer to the island. The step "camera 0.5" shows half as much of it.
void TechnicalNodesAction::lookCloser(std::string_view part) {
    if (CameraHandler* camera = island().camera()) camera->lookCloser(numberFrom<float>(part).value_or(1));
    complete();
}

// Gives the thing to the person, and takes it from whoever had it until now.
void TechnicalNodesAction::handOver(std::string_view thingAndPerson) {
    const std::string_view thing = thingAndPerson.substr(0, thingAndPerson.find(' '));
    for (CharacterProps* hands : m_player.scene().getAll<CharacterProps>())
        if (hands->holds(thing)) hands->hold("");
    takeInHand(thingAndPerson);
}

void TechnicalNodesAction::takeInHand(std::string_view thingAndPerson) {
    const std::size_t blank = std::min(thingAndPerson.find(' '), thingAndPerson.size() - 1);
    const auto* person = island().people().GetCharacter(std::string(thingAndPerson.substr(blank + 1)));
    if (auto* hands = person ? person->object().get<CharacterProps>() : nullptr)
        hands->hold(thingAndPerson.substr(0, blank));
    complete();
}

// ---- Rewards ------------------------------------------------------------------------------------

void TechnicalNodesAction::giveGold(int coins) {
    if (const auto& pay = game().feature<SceneServices>()->payGold) return pay(coins, done());
    game().purse.move({{COINS, coins}}, {Reasons::questReward});
    complete();
}

void TechnicalNodesAction::giveLives(int lives) {
    showHeart("HartWinInbox", "", [this, lives] {
        game().purse.move({{QUEST_BONUS_LIVES_REWARD, lives}}, {Reasons::questReward});
    });
}

void TechnicalNodesAction::giveInfiniteLives(int seconds) {
    const int minutes = seconds / 60;
    showHeart("HartWinInfinityLives", Goods::amountText(INFINITIVE_LIVES, minutes), [this, minutes] {
        game().purse.move({{INFINITIVE_LIVES, minutes}}, {Reasons::questReward});
    });
}

// A heart flies to the display at the top, which is there for as long as that takes.
void TechnicalNodesAction::showHeart(
    std::string_view child, std::string_view amount, std::function<void()> give) {
    island().display().SetActiveUpperPanel(true);
    Seconds time = 0;
    if (openUI("Assets/Bundles/popup/RewardQuestLife")) {
        if (SceneObject* heart = m_ui->find(child)) {
            heart->setActive(true);
            if (auto* label = heart->find<Text>("HartText")) label->setText(std::string(amount));
        }
        for (const LTAnimation* motion : m_ui->getAllBelow<LTAnimation>(SceneObject::Which::activeOnly))
            if (motion->id == "RewardAnime") time = std::max<Seconds>(time, motion->delay + motion->duration);
    }
    const auto end = [this, give = std::move(give)] {
        island().display().SetActiveUpperPanel(false);
        give();
        complete();
    };
    m_player.AddDelayedFunc(m_id, end, time, true);
}
