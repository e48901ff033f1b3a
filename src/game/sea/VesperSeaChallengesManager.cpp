/*
 * Keeps the present task of an event, counts what the player does in levels towards it, and picks
 * the next task when it is done. Deeds arrive through the signals connected in `listenToLevels`
 * and go through `ChallengeAction`, which drops those that don't fit the task. A finished task
 * goes to `onStepComplete`, which raises `m_progress`, and that number decides which tasks may
 * come next. The task's id, its count and the progress are kept on the whiteboard and saved with
 * it. `m_challengeActionBlocked` holds back counting from the choice of a new task until the next
 * level starts.
 */
#include "sea/VesperSeaChallengesManager.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "LevelMoments.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "events/GameEvent.h"
#include "player/ids/ChallengeIds.h"
#include "popups/PopupID.h"

using enum WhiteboardPredefinedId;
using enum VesperSeaChallengeActionType;

namespace {

constexpr const char* VESPER_SEA_CHALLENGES_BALLANCE_DATA_ASSET_NAME =
    "Assets/Bundles/VesperSeaChallenges.json";

// Levels of the arena pay neither coins nor stars.
bool challengeSuitableForLegendaryOnly(const VesperSeaChallenge& challenge) {
    const auto counts = [&](VesperSeaChallengeActionType type) {
        return std::ranges::find(challenge.actionTypes, type) != challenge.actionTypes.end();
    };
    return !counts(CollectGoldFromLevel) && (!counts(CollectStars) || counts(WinLegendaryLevel));
}

}  // namespace

VesperSeaChallengesManager::VesperSeaChallengesManager(Heart& game, GameEvent& event)
    : m_game(game),
      m_gameEvent(event),
      m_currentValue(game.whiteboard.GetData(VESPER_SEA_CHALLENGE_CURRENT_AMOUNT)),
      m_currentID(game.whiteboard.GetData(VESPER_SEA_CHALLENGE_CURRENT_ID)),
      m_progress(game.whiteboard.GetData(VESPER_SEA_PROGRESS_COUNTER)),
      m_collectedInLevel(game.whiteboard.GetData(VESPER_SEA_COLLECTED_AMOUNT_IN_LEVEL)),
      m_saveSoon(game.engine.tweens, [&game] { game.SaveWhiteboardData(); }),
      m_deeds(game),
      m_sign(game),
      m_onStartLevelProgresssValue(m_currentValue->Value()),
      m_previousChallengeValue(m_currentValue->Value()) {
    listenToLevels();
    game.islandMoments.shown.connect(*this, [this](int) { OnSwitchMetagame(); });
}

// ---- The tasks ----------------------------------------------------------------------------------

void VesperSeaChallengesManager::InitBallanceData() {
    // Filled only once, since `m_currentChallenge` points into this list and would dangle if it
    // were replaced. If the data couldn't be read, the list stays empty and the next call tries
    // again.
    if (!m_challenges.empty()) return;
    auto balance = balanceFrom<VesperSeaChallengesBallanceData>(
        m_game.assetManager.GetDynamicTextAsset(VESPER_SEA_CHALLENGES_BALLANCE_DATA_ASSET_NAME));
    if (balance) m_challenges = std::move(balance->Challenges);
}

const VesperSeaChallenge* VesperSeaChallengesManager::GetChallengeByID(int id) const {
    const auto found = std::ranges::find(m_challenges, id, &VesperSeaChallenge::id);
    return found == m_challenges.end() ? nullptr : &*found;
}

void VesperSeaChallengesManager::OnStartNewEvent() {
    InitBallanceData();
    // If no task is found, -1 stays, as `setNewChallenge` then returns before it writes an id.
    m_currentID->SetValue(-1);
    m_previousChallengeValue = 0;
    setNewChallenge();
}

// A task that the balance no longer has, or that has been done, makes way for the task of the next float.
void VesperSeaChallengesManager::OnStartEvent() {
    InitBallanceData();
    if (m_currentChallenge) return;
    const VesperSeaChallenge* kept = GetChallengeByID(m_currentID->Value());
    // `m_progress` counts the steps done, and `missionStep` starts at 1: after two steps only a
    // task of step 3 may go on.
    if (!kept || kept->missionStep != m_progress->Value() + 1) return setNewChallenge();
    m_currentChallenge = kept;
}

void VesperSeaChallengesManager::setNewChallenge() {
    m_currentChallenge = getNextChallenge();
    // Without a next task the id and the count keep their values, and nothing is saved here.
    if (!m_currentChallenge) return;
    m_currentID->SetValue(m_currentChallenge->id);
    m_currentValue->SetValue(0);
    // Deeds from the rest of a running level don't count for the new task.
    m_challengeActionBlocked = true;
    m_game.SaveWhiteboardData();
}

// Narrows down the tasks of the next step until one is left. A step's only task is taken whatever
// the player's level; otherwise the level range decides, then the colours, then `legendaryOnly`.
// Returns null if nothing fits.
const VesperSeaChallenge* VesperSeaChallengesManager::getNextChallenge() const {
    const int level = m_game.whiteboard.valueOf(CURRENT_LEVEL);
    std::vector<const VesperSeaChallenge*> ofStep, inRange;
    for (const VesperSeaChallenge& each : m_challenges)
        if (each.missionStep == m_progress->Value() + 1) ofStep.push_back(&each);
    if (ofStep.size() == 1) return ofStep.front();
    for (const VesperSeaChallenge* each : ofStep)
        if (each->minLevel <= level && level <= each->maxLevel) inRange.push_back(each);
    // A task for colours gives way to another one if the player's next levels lack them.
    const auto canBeDone = [this](const VesperSeaChallenge* each) {
        return !each->pieceTypes ||
               std::ranges::find(each->actionTypes, CollectTile) == each->actionTypes.end() ||
               m_game.levels.nextOnesBring(*each->pieceTypes);
    };
    // Tasks are dropped only if at least one can be done; otherwise this would empty the list.
    if (std::ranges::any_of(inRange, canBeDone)) std::erase_if(inRange, std::not_fn(canBeDone));
    if (inRange.size() == 1) return inRange.front();
    // Among several the first one wins whose flag agrees with whether the player has run out of
    // levels.
    const auto fits = std::ranges::find(inRange, isLegendaryOnly(), &VesperSeaChallenge::legendaryOnly);
    return fits == inRange.end() ? nullptr : *fits;
}

bool VesperSeaChallengesManager::isLegendaryOnly() const { return m_game.levels.NoMoreLevels(); }

void VesperSeaChallengesManager::setChallengeIcon(
    const VesperSeaChallenge& challenge, SceneObject& holder) const {
    // The holder's first child is taken to be the old icon, so nothing else may stand before it.
    if (SceneObject* before = holder.child(0)) before->destroy();
    m_game.assetManager.instantiate(taskPicture(challenge.icon), &holder);
}

// ---- What counts --------------------------------------------------------------------------------

void VesperSeaChallengesManager::listenToLevels() {
    m_game.levelMoments.started.connect(*this, [this](const PlayedLevel&) { OnLevelStart(); });
    m_deeds.OnPieceRemove.connect(*this,
        [this](EPieceType piece, EPieceType trigger) { ChallengeAction(CollectTile, 1, trigger, piece); });
    // The power-up goes in as the piece, so `pieceTypes` also limits which power-ups count.
    m_deeds.OnPowerUpExplode.connect(*this,
        [this](EPieceType powerUp) { ChallengeAction(ExplodeBooster, 1, EPieceType::UNKNOWN, powerUp); });
    // A level counts as played from its first move, not from its start.
    m_deeds.OnFirstMove.connect(*this, [this] { ChallengeAction(PlayLevel, 1); });
    m_deeds.OnWin.connect(this, &VesperSeaChallengesManager::OnlevelWin);
}

void VesperSeaChallengesManager::OnLevelStart() {
    if (!m_gameEvent.isActive()) return;
    m_challengeActionBlocked = false;
    // `OnSwitchMetagame` measures from this value what the level has brought.
    m_onStartLevelProgresssValue = getCurrentChallengeValue();
    m_collectedInLevel->SetValue(0);
    m_game.SaveWhiteboardData();
}

void VesperSeaChallengesManager::OnOpenRetryLevel() {
    // A retry measures anew, so that what came before it isn't reported as its gain.
    if (m_gameEvent.isActive()) m_onStartLevelProgresssValue = getCurrentChallengeValue();
}

void VesperSeaChallengesManager::OnSwitchMetagame() {
    // From 12 to 20 it reports 8. If the task was completed meanwhile, the count went back to 0,
    // the difference isn't positive, and nothing is reported.
    const int done = getCurrentChallengeValue() - m_onStartLevelProgresssValue;
    if (m_gameEvent.isActive() && done > 0) OnPoints(done);
}

void VesperSeaChallengesManager::ChallengeAction(
    VesperSeaChallengeActionType type, int amount, EPieceType trigger, EPieceType piece) {
    const VesperSeaChallenge* const challenge = m_currentChallenge;
    if (!challenge || m_challengeActionBlocked || amount < 1 || !m_gameEvent.isActive() ||
        std::ranges::find(challenge->actionTypes, type) == challenge->actionTypes.end() ||
        !counts(challenge->triggers, trigger) || !counts(challenge->pieceTypes, piece))
        return;
    // The level's own count takes the full amount, while the task's count stops at what is
    // required: at 18 of 20, an amount of 5 adds 5 here and leads to 20 there. The sum is made in
    // 64 bits so that a large amount can't overflow before it is cut.
    m_collectedInLevel->add(amount);
    m_currentValue->SetValue(static_cast<int>(std::min<std::int64_t>(
        std::int64_t{amount} + getCurrentChallengeValue(), challenge->requiredAmount)));
    // Has to come before `onStepComplete`, which sets the count back to 0; the sign would
    // otherwise miss the full count.
    m_sign.show(challenge->icon, getCurrentChallengeValue(), challenge->requiredAmount);
    if (getCurrentChallengeValue() >= challenge->requiredAmount) return onStepComplete();
    m_saveSoon();
}

void VesperSeaChallengesManager::OnlevelWin(const LevelDeeds::Win& win) {
    if (!m_gameEvent.isActive() || !m_currentChallenge) return;
    // Coins or stars may complete the task and bring in another one. The id shows this, so that
    // the new task isn't ended by force at the same win.
    const int before = getCurrentChallengeID();
    ChallengeAction(CollectGoldFromLevel, win.coins);
    ChallengeAction(CollectStars, win.stars);
    if (getCurrentChallengeID() == before) checkChallengeForceComplete();
    // If a step was completed above, the block is set and this win doesn't count for the task that
    // followed.
    if (win.level.type == CoreGameType::Legendary) ChallengeAction(WinLegendaryLevel, 1);
}

// A task that the player can't do any more counts as done.
void VesperSeaChallengesManager::checkChallengeForceComplete() {
    // Applies only when the player has no more ordinary levels and the task asks for something
    // that legendary ones don't pay.
    if (!m_currentChallenge || !isLegendaryOnly() || challengeSuitableForLegendaryOnly(*m_currentChallenge))
        return;
    m_collectedInLevel->SetValue(m_currentChallenge->requiredAmount);
    onStepComplete();
}

// Ends the present task, and begins the next one. `m_progress` is the event's own counter: when it grows, the
// event may open a chest or end, and then there is no next task. All of this is saved together.
void VesperSeaChallengesManager::onStepComplete() {
    // Lives until the method returns, so the saves made in between belong together.
    const OneSave together(m_game.purse);
    m_challengeActionBlocked = true;
    m_currentValue->SetValue(0);
    // Has to come before `setNewChallenge`, which looks for tasks of step `m_progress` + 1: when
    // it grows from 2 to 3, those of step 4 are next.
    m_progress->add(1);
    SetAutoOpenPopupID(PopupID::VesperSeaChallengesPopup);
    setNewChallenge();
}
