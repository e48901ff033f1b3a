/*
 * Plays on the map what has changed since the player last looked, and shows the current task on a
 * side panel. Show picks the task to begin with, and InitializeState compares stored and current
 * progress to decide whether the bar stays, grows or fills up. A full bar leads to onChallengeWon,
 * which raises ChallengeComplete; the listener must then call MoveToNextPoint or open an ending,
 * because the buttons stay hidden until then.
 */
#include "sea/VesperSeaUIController.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "platform/AudioManager.h"
#include "platform/SoundsProvider.h"
#include "player/ids/ChallengeIds.h"
#include "popups/PopupID.h"
#include "sea/MoveOnPath.h"
#include "sea/VesperSeaController.h"
#include "ui/Image.h"
#include "widgets/ClickButton.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

VesperSeaUIController::VesperSeaUIController(Heart& game, VesperSeaChallengesManager& tasks)
    : IPopup(game.assetManager), m_game(game), m_tasks(tasks) {}

void VesperSeaUIController::Show(int lastSeen, bool playToClose) {
    // Builds a handler that raises OnResult with the given action. With `playToClose` the green
    // button sends Close, so no level is started.
    const auto answer = [this](Action action) { return [this, action] { OnResult({action}); }; };
    const SceneObject* shown =
        open(map, {{"ButtonPlay", answer(playToClose ? Action::Close : Action::Play)},
                      {"ButtonClose", answer(Action::Close)}, {"ButtonInfo", answer(Action::Info)}});
    if (!shown) return;
    m_moveOnPath = shown->getBelow<MoveOnPath>();
    // An unknown id, such as -1, falls back to the current task, which then counts as not done. If
    // there is no current task either, InitializeState hides the header.
    const VesperSeaChallenge* seen = m_tasks.GetChallengeByID(lastSeen);
    InitializeState(seen ? seen : m_tasks.getCurrentChallenge());
}

// ---- What has happened since --------------------------------------------------------------------

void VesperSeaUIController::InitializeState(const VesperSeaChallenge* seen) {
    // The map is open now, so the request for it is withdrawn. endIsSeen also waits for this.
    m_tasks.SetAutoOpenPopupID(PopupID::None);
    const int before = m_tasks.getChallengePreviousValue(), now = m_tasks.getCurrentChallengeValue();
    const int won = m_game.whiteboard.valueOf(VESPER_SEA_PROGRESS_COUNTER);
    // A finished task has been replaced as the current one, so a difference between the two means
    // that the seen task is done.
    const bool done = seen && seen != m_tasks.getCurrentChallenge();
    // Keeps the boat at the float of the seen task. With 2 won and the third under way it is point
    // 3; once that is done and 3 are won, it is still point 3. The lower limit of 1 covers a
    // voyage without a seen task or a win.
    if (m_moveOnPath) m_moveOnPath->curMapPoint = std::max(done || !seen ? won : won + 1, 1);
    showPart(*m_ui, "InfoHeader", seen != nullptr);
    if (!seen) return;
    showChallenge(*seen, before);
    // Fills up to the required amount and not to `now`, which already belongs to the next task.
    if (done) return fillBar(seen->requiredAmount, seen->requiredAmount, [this] { onChallengeWon(); });
    if (before == now) return;
    // The seen value is stored only at the end, as fillBar takes it as its starting point.
    fillBar(now, seen->requiredAmount, [this] {
        m_tasks.OnUpdatePreviousChallengeValue();
        setButtons(true);
    });
}

void VesperSeaUIController::showChallenge(const VesperSeaChallenge& challenge, int amount) const {
    writePart(*m_ui, "TextMission", L::t(challenge.description));
    writePart(*m_ui, "TextAmount", fmt::format("/{}", challenge.requiredAmount));
    showPart(*m_ui, "Done", false);
    if (SceneObject* holder = m_ui->findBelow("IconHolder")) m_tasks.setChallengeIcon(challenge, *holder);
    showAmount(static_cast<float>(amount), challenge.requiredAmount);
}

// The text drops the fraction while the bar keeps it: 7.5 of 10 shows 7 and fills 0.75. The limit
// of 1 prevents a division by zero.
void VesperSeaUIController::showAmount(float amount, int required) const {
    writePart(*m_ui, "TextDoneAmount", std::to_string(static_cast<int>(amount)));
    if (const SceneObject* bar = m_ui->findBelow("ProgressBar"))
        bar->need<Image>().setFillAmount(amount / static_cast<float>(std::max(required, 1)));
}

// Lets the task's bar grow to `to`, at a speed that would fill the whole bar in a second.
void VesperSeaUIController::fillBar(int to, int required, std::function<void()> then) {
    // Growing from 5 to 20 of 20 takes 15 / 20 = 0.75 seconds, and a falling value takes none. The
    // buttons are hidden here, so `then` has to see to their return.
    const int from = m_tasks.getChallengePreviousValue();
    setButtons(false);
    m_game.feature<AudioManager>()->getSoundsProvider().RequestPlaySound(
        SOUND_EVENTS::SOUND_EVENTS_PROGRESS_CHAPTER);
    m_game.engine.scene.tweens().start(
        {.from = static_cast<float>(from),
            .to = static_cast<float>(to),
            .over = std::max(0., static_cast<Seconds>(to - from) / std::max(required, 1)),
            .onUpdate = [this, required](float amount) { showAmount(amount, required); },
            .onEnd = std::move(then)},
        m_ui.get());
}

void VesperSeaUIController::onChallengeWon() {
    constexpr Seconds flowerOpens = 1.4, atLast = 1;
    const VesperSeaChallenge* const next = m_tasks.getCurrentChallenge();
    showPart(*m_ui, "Done");
    if (m_moveOnPath) m_moveOnPath->WinCurrentPoint();
    // The stored value now belongs to the new task, so its bar will not start from the old one's
    // count.
    m_tasks.OnUpdatePreviousChallengeValue();
    // The next task is put on the map before ChallengeComplete is raised, since the listener may
    // at once cover the map with a chest or move the boat.
    m_game.engine.scene.tweens().call(
        next ? flowerOpens : atLast,
        [this, next] {
            if (next) showChallenge(*next, 0);
            OnResult({Action::ChallengeComplete});
        },
        m_ui.get());
}

// ---- Onward -------------------------------------------------------------------------------------

void VesperSeaUIController::MoveToNextPoint() {
    // The buttons return after two seconds even if the template has no MoveOnPath.
    constexpr Seconds sails = 2;
    if (m_moveOnPath) m_moveOnPath->MoveToNextPoint();
    m_game.engine.scene.tweens().call(
        sails, [this] { setButtons(true); }, m_ui.get());
}

// Goes by component and not by name, so a button added to the template is switched as well.
void VesperSeaUIController::setButtons(bool shown) const {
    for (const ClickButton* button : m_ui->getAllBelow<ClickButton>()) button->object().setActive(shown);
}

// ---- Beside a level's popups --------------------------------------------------------------------

void VesperSeaSidePanel::start() {
    // Fills the panel once, at its start; later progress does not change it. Without a current
    // task the template's contents stay, but the button still opens the map.
    Heart* const game = Heart::of(scene());
    auto* const sea = game ? game->feature<VesperSeaController>() : nullptr;
    if (!sea) return;  // there is no game when only the template is shown
    const VesperSeaChallengesManager& tasks = sea->GetVesperSeaChallengesManager();
    if (const VesperSeaChallenge* task = tasks.getCurrentChallenge()) {
        writePart(object(), "Text", L::t(task->description));
        writePart(object(), "TextDoneAmount",
            fmt::format("{}/{}", tasks.getCurrentChallengeValue(), task->requiredAmount));
        if (SceneObject* icon = object().findBelow("001")) tasks.setChallengeIcon(*task, *icon);
        if (const SceneObject* bar = object().findBelow("ProgressBar"))
            bar->need<Image>().setFillAmount(static_cast<float>(tasks.getCurrentChallengeValue()) /
                                             static_cast<float>(std::max(task->requiredAmount, 1)));
    }
    if (auto* button = object().getBelow<ClickButton>())
        button->OnClick.connect(sea, &VesperSeaController::OpenVesperSeaPopupInRetryPlay);
}
