#include "challenges/ChallengesActivePanel.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "player/ids/ChallengeIds.h"
#include "scene/Motion.h"
#include "shop/ChallengePacks.h"
#include "text/Text.h"
#include "ui/Canvas.h"
#include "ui/Image.h"
#include "ui/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/Countdown.h"
#include "widgets/LTAnimation.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"
#include "widgets/ShaderEffects.h"

using enum ChallengesManager::Challengestate;

void ChallengesActivePanel::start() {
    Heart* const game = Heart::of(scene());
    m_challengesManager = game ? game->feature<ChallengesManager>() : nullptr;
    if (!m_challengesManager) return;  // without a game the template is only looked at
    m_challengesManager->OnChallengeStateChanged.connect(
        *this, [this](ChallengesManager::Challengestate) { setData(); });
    object()
        .findBelow("ButtonClaim")
        ->get<ClickButton>()
        ->OnClick.connect(this, &ChallengesActivePanel::claim);
    setData();
}

void ChallengesActivePanel::setData() {
    if (m_rewardFlies) return;
    const auto state = m_challengesManager->GetChallengestate();
    const auto* challenge = m_challengesManager->getCurrentChallenge();
    const bool task = challenge && (state == InProgress || state == ClaimRequired);
    showPart(object(), "Task", task);
    // A finished task is recommended before all quests.
    for (const auto& card : object().parent()->children())
        if (card && state == ClaimRequired) showPart(*card, "Can", false);
    showPart(object(), "Can", state == ClaimRequired);
    showPart(object(), "Rest", !task);
    showPart(object(), "TextNext", state == CoolDown);
    showPart(object(), "TextDayDone", state != CoolDown);
    for (const std::string_view timer : {"EndsIn", "NextIn"})
        object().need<Countdown>(timer).setEnd(m_challengesManager->nextChallengeAt());
    if (!task) return;
    showTask(*challenge, state == ClaimRequired);
    m_challengesManager->OnChallengeView();
}

void ChallengesActivePanel::showTask(const ChallengesManager::Challenge& challenge, bool done) {
    if (m_iconObj) m_iconObj->destroy();
    m_iconObj = m_challengesManager->createChallengeIcon(challenge, object().need("ImageHolder"));
    writePart(object(), "TextMission", L::t(challenge.description));
    const int amount = done ? challenge.requiredAmount : m_challengesManager->getCurrentChallengeValue();
    writePart(object(), "TextDoneAmount", fmt::format("{} / {}", amount, challenge.requiredAmount));
    if (const SceneObject* bar = object().findBelow("ProgressBarHolder"))
        bar->child(0)->get<Image>()->setFillAmount(
            static_cast<float>(amount) / static_cast<float>(std::max(challenge.requiredAmount, 1)));
    for (const auto& [holder, given] :
        {std::pair("Points", challenge.challengePoints), {"Coins", challenge.goldReward}}) {
        showPart(object(), holder, given > 0);
        writePart(object().need(holder), "TextAmount", fillText("x{0}", given));
    }
    showPart(object(), "EndsIn", !done);
    showPart(object(), "ButtonClaim", done);
}

// Gives the player the reward of the finished task. He owns it at once; the pictures that fly to the counters
// only show it.
void ChallengesActivePanel::claim() {
    if (m_rewardFlies) return;
    const bool full = m_challengesManager->ChallengeBarFull();
    if (full && m_claimTryNumber++ < 1)
        return scene().shared<PopupsManager>().ShowFlyingMessage(
            "Attention! Your challenge point bar is full");
    m_rewardFlies = true;
    if (!m_challengesManager->AddReward()) {  // nothing is due any more
        m_rewardFlies = false;
        return setData();
    }
    showPart(object(), "ButtonClaim", false);
    scene().tweens().call(
        flyToCounters(!full),
        [this] {
            m_rewardFlies = false;
            setData();
        },
        this);
}

Seconds ChallengesActivePanel::flyToCounters(bool points) const {
    constexpr Seconds seen = 0.6;  // how long the new amounts stay in view
    struct Flight {
        std::string_view what, from, counter;
        bool flies;
    };
    SceneObject& popup = object().getAbove<Canvas>()->object();
    Seconds longest = 0;
    for (const auto& [what, from, counter, flies] :
        {Flight{"popup/CoinFlight", "Coins", "ButtonCoins", object().need("Coins").activeSelf()},
            {"popup/Shop/BoosterPack02/challengeIcon_fly", "Points", "ButtonChallenge", points}}) {
        const SceneObject* target = flies ? popup.findBelow(counter) : nullptr;
        SceneObject* flight = target ? Heart::of(scene())->assetManager.instantiate(
                                           fmt::format("Assets/Bundles/{}", what), &popup)
                                     : nullptr;
        if (!flight) continue;
        flight->setPosition(object().need(from).position());
        for (LTAnimation* each : flight->getAllBelow<LTAnimation>()) {
            each->target = target->find("Icon");
            longest = std::max<Seconds>(longest, each->delay + each->duration);
        }
        flight->destroyAfter(longest + seen);
    }
    return longest + seen;
}

void ChallengesValue::start() {
    Heart* const game = Heart::of(scene());
    if (!game || !game->feature<ChallengesManager>()) return;
    const WhiteboardEntry points = game->whiteboard.GetData(CHALLENGE_POINTS);
    show(points->Value());
    points->OnValueChange.connect(*this, [this](WhiteboardData&, const WhiteBoardEventArgs& change) {
        constexpr Seconds counts = 1.3;
        animate<float>(
            object(), {.over = counts}, static_cast<float>(change.newValue),
            [this] { return static_cast<float>(m_shown); },
            [this](float value) { show(static_cast<int>(value)); });
    });
}

void ChallengesValue::show(int points) {
    const int most = Heart::of(scene())->feature<ChallengesManager>()->GetChallengesMaxValue();
    m_shown = points;
    const std::string_view colour = points < most ? "" : "<color=#ff8a7a>";
    object().need<Text>().setText(
        fmt::format("{}{}{}/{}", colour, points, colour.empty() ? "" : "</color>", most));
}

void ChallengeAvailable::start() {
    Heart* const game = Heart::of(scene());
    auto* const packs = game ? game->feature<ChallengePacks>() : nullptr;
    if (!packs) return;
    const auto update = [this, packs] {
        object().need<UI_ButtonGlintAnimator>().setEnabled(packs->payable());
        if (!packs->payable()) object().need<Image>().sharedMaterial()->values.set("_GlintProgress", 0.f);
    };
    update();
    for (const WhiteboardPredefinedId key :
        {CHALLENGE_POINTS, ChallengePacks::keys[0], ChallengePacks::keys[1]})
        game->whiteboard.GetData(key)->OnValueChange.connect(
            *this, [update](WhiteboardData&, const WhiteBoardEventArgs&) { update(); });
}
