#include "quests/QuestsManager.h"

#include "Engine.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "gifts/Goods.h"
#include "meta/IdleAnimations.h"
#include "meta/MetaGame.h"
#include "meta/NextIslandLoader.h"
#include "meta/PopupHolds.h"
#include "platform/AudioManager.h"
#include "quests/InventoryAction.h"
#include "quests/IslandLessons.h"
#include "quests/QuestPopupCtrl.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/SceneServices.h"
#include "start/WhiteboardMirror.h"
#include "ui/LocalizationManager.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr int QUEST_ENDED =
    3;  // under the key of a quest's end: all steps are done, which is still to be seen

int firstQuestOf(int area) { return area * 100000 + 10010; }
std::string WBHeaderQuestStep(int id) { return fmt::format("Q{}S", id); }
std::string WBHeaderQuestAction(int id) { return fmt::format("Q{}A", id); }

}  // namespace

QuestsManager::QuestsManager(Heart& game)
    : m_game(game),
      m_whiteboard(game.whiteboard),
      m_area(game.whiteboard.GetData(QUEST_AREA)),
      m_chapter(game.whiteboard.GetData(QUEST_DAY)),
      m_chapterEnd(game, *this) {
    goOnWhereThePlayerStood();
    init(m_area->Value(), m_chapter->Value());
    if (!m_noMoreQuests) loadQuestDataFromWhiteboard();
}
QuestsManager::~QuestsManager() { endLife(); }

// After an update no area is passed over, nor a chapter that the player's last area has got since.
void QuestsManager::goOnWhereThePlayerStood() {
    const int last = m_whiteboard.valueOf(LAST_COMPLETED_QUEST_ID);
    const int area = QuestIDToArea(last), next = QuestIDToChapter(last) + 1;
    const bool begun = m_whiteboard.valueOf(WBHeaderQuestStep(firstQuestOf(m_area->Value()))) > 1;
    if (m_area->Value() > area && IsDayExist(area, next) && !begun) {
        m_area->SetValue(area);
        m_chapter->SetValue(next);
    } else if (m_area->Value() > area + 1) {
        m_area->SetValue(area + 1);
        m_chapter->SetValue(1);
    }
}

void QuestsManager::begin() {
    MetaGame& metagame = island();
    metagame.IsAreaOpened = [this](int area) { return IsAreaOpened(area); };
    metagame.NeedsFirstCinema = [this] { return IsNeedToPlayFirstCinema(); };
    m_game.popups.AddApplicant(*this, PopupID::Quest, [this] { OpenQuest(); });
    m_game.hud.button("ButtonQuest", this, &QuestsManager::OpenQuest);
    m_game.moments.islandShown.at(Rank::last).connect(*this, [this](int) { onIslandShown(); });
    if (auto* mirror = m_game.feature<WhiteboardMirror>())
        mirror->OnConflict.connect(*this, [this](bool waits) {
            // Nothing is asked before the opening is over.
            waits && !IsNeedToPlayFirstCinema() ? PauseActivePlayer() : ResumeActivePlayer();
        });
    serveScenes();
}

MetaGame& QuestsManager::island() const { return *m_game.feature<MetaGame>(); }

// ---- A chapter and where the player stands in it -----------------------------------------------------------------

std::string QuestsManager::getQuestsFileName(int area, int chapter) const {
    return fmt::format("Assets/Bundles/Quest/QuestData/json/{}.json", area | chapter << 16);
}
bool QuestsManager::IsDayExist(int area, int chapter) const {
    return m_game.assetManager.CanLoadBalanceAsset(getQuestsFileName(area, chapter));
}

void QuestsManager::init(int area, int chapter) {
    if (!IsDayExist(area, chapter)) {  // the story's end, or a chapter that this version no longer has
        const int last = QuestIDToArea(m_whiteboard.valueOf(LAST_COMPLETED_QUEST_ID));
        area = last <= area && !IsDayExist(area + 1, 1) ? last + 1 : area + 1;
        chapter = 1;
        m_area->SetValue(area);
        m_chapter->SetValue(chapter);
    }
    AssetManager& assets = m_game.assetManager;
    const auto last = balanceFrom<LastQuestData>(
        assets.LoadFallbackBalanceAsset("Assets/Bundles/Quest/LastQuestData.json"));
    m_noMoreQuests = !last || std::pair(area, chapter) > std::pair(last->Area, last->Chapter);
    if (m_noMoreQuests) return;
    auto config =
        balanceFrom<QuestsConfig>(assets.LoadFallbackBalanceAsset(getQuestsFileName(area, chapter)));
    m_currentDayQuests = config ? std::move(config->Quests) : std::vector<Quest>();
    m_questsCurrentSteps.assign(m_currentDayQuests.size(), 0);
    m_openedQuests.clear();
}

// Whatever lies before a quest that was begun is finished, and what waited for finished ones alone is open.
void QuestsManager::loadQuestDataFromWhiteboard() {
    std::vector<int> finished;
    for (const Quest& quest : m_currentDayQuests) {
        const int end = m_whiteboard.valueOf(WBHeaderQuestAction(quest.Id));
        const std::string key = WBHeaderQuestStep(quest.Id);
        if (end == QUEST_FINISHED) {
            finished.push_back(quest.Id);
            continue;
        }
        if (end != QUEST_ENDED && !m_whiteboard.HaveData(key)) continue;
        int step = ALL_STEPS_FINISHED;
        if (end != QUEST_ENDED) {
            step = std::clamp(m_whiteboard.valueOf(key), 1, std::max(quest.NumOfSteps(), 1));
            m_whiteboard.SetKeyValue(key, step);
        }
        stepOf(quest.Id) = step;
        m_openedQuests.push_back(quest.Id);
        for (const int id : quest.blockers()) finished.push_back(id);
    }
    for (std::size_t i = 0; i < finished.size(); ++i) {  // it grows
        const Quest* quest = GetQuestById(finished[i]);
        if (!quest || GetCurrentStepOfQuest(quest->Id) == QUEST_FINISHED) continue;
        stepOf(quest->Id) = QUEST_FINISHED;
        std::erase(m_openedQuests, quest->Id);
        for (const int id : quest->blockers()) finished.push_back(id);
    }
    for (const Quest& quest : m_currentDayQuests)
        if (GetCurrentStepOfQuest(quest.Id) == 0 && !quest.blockers().empty() &&
            !IsQuestBlocked(quest.Id, 0)) {
            stepOf(quest.Id) = 1;
            m_openedQuests.push_back(quest.Id);
        }
    if (m_openedQuests.empty() && finished.empty()) openFirstQuest();  // what an update has brought
}

void QuestsManager::openQuest(int id, std::size_t place) {
    stepOf(id) = 1;
    m_whiteboard.SetKeyValue(WBHeaderQuestStep(id), 1);
    m_openedQuests.insert(m_openedQuests.begin() + static_cast<std::ptrdiff_t>(place), id);
}

void QuestsManager::openFirstQuest() {
    const auto first = std::ranges::find_if(m_currentDayQuests, &Quest::opensChapter);
    if (first != m_currentDayQuests.end()) openQuest(first->Id, 0);
}

const Quest* QuestsManager::GetQuestById(int id) const {
    const auto found = std::ranges::find(m_currentDayQuests, id, &Quest::Id);
    return found == m_currentDayQuests.end() ? nullptr : &*found;
}
int& QuestsManager::stepOf(int id) {
    return m_questsCurrentSteps[static_cast<std::size_t>(GetQuestById(id) - m_currentDayQuests.data())];
}
int QuestsManager::GetCurrentStepOfQuest(int id) const {
    return GetQuestById(id) ? const_cast<QuestsManager*>(this)->stepOf(id) : 0;
}

bool QuestsManager::isBeyond(int id, int step) const {
    const std::pair asked(QuestIDToArea(id), QuestIDToChapter(id)), here(m_area->Value(), m_chapter->Value());
    return asked == here ? GetCurrentStepOfQuest(id) >= step : asked < here;
}

bool QuestsManager::IsQuestBlocked(int id, int aboutToEnd) const {
    const Quest* quest = GetQuestById(id);
    return !quest || std::ranges::any_of(quest->blockers(), [&](int blocker) {
        return blocker != aboutToEnd && GetCurrentStepOfQuest(blocker) != QUEST_FINISHED;
    });
}

bool QuestsManager::IsAreaOpened(int area) const {
    constexpr int otherWay = 13, itsQuest = 1310030;
    if (area == otherWay) return IsQuestFinishedOrAllStepsCmpleted(itsQuest);
    return IsQuestFinishedOrAllStepsCmpleted(firstQuestOf(area));
}

bool QuestsManager::canPay(int id) const {
    const Quest* quest = GetQuestById(id);
    return quest && quest->starsOf(GetCurrentStepOfQuest(id)) <= m_whiteboard.valueOf(STARS);
}

bool QuestsManager::IsAnythingToDo() const {
    return !m_noMoreQuests && (m_openedQuests.empty() ||
                                  std::ranges::any_of(m_openedQuests, [this](int id) { return canPay(id); }));
}

QuestsManager::StarsProgress QuestsManager::GetStarsProgress() const {
    StarsProgress progress;
    for (const Quest& quest : m_currentDayQuests) {
        const int now = std::min(GetCurrentStepOfQuest(quest.Id), quest.NumOfSteps() + 1);
        for (int step = 1; step <= quest.NumOfSteps(); ++step) {
            progress.all += quest.starsOf(step);
            if (step < now) progress.done += quest.starsOf(step);
        }
        if (CurrentStepEnded(quest.Id)) progress.pending += quest.starsOf(now - 1);
    }
    return progress;
}

std::string QuestsManager::chapterName() const {
    const auto names = balanceFrom<std::vector<std::string>>(
        m_game.assetManager.LoadFallbackBalanceAsset("Assets/Bundles/AreaNames.json"));
    const auto area = static_cast<std::size_t>(m_area->Value());
    return names && area >= 1 && area <= names->size() ? L::t((*names)[area - 1]) : "";
}

// ---- The popup ---------------------------------------------------------------------------------------------------

void QuestsManager::onIslandShown() {
    if (auto* idle = island().idleAnimations())
        idle->IsQuestStepFinished = [this](int id, int step) { return IsQuestStepFinished(id, step); };
    if (IsNeedToPlayFirstCinema()) island().ForceHideMetaUI();
    // The camera finds its first place in this frame, too.
    m_game.engine.tweens.call(
        0,
        [this] {
            if (IsNeedToPlayFirstCinema())
                play(FIRST_CINEMA_QUEST_ID, 1, [this] { firstCinemaCompleted(); });
            else if (CheckIfOpenQuestPopupIsNeeded())
                inviteToQuests();
            else if (QuestLessons::isDue(m_game, QuestLessons::LONG_PRESS_STEP_ID))
                island().Root()->add<LongPressSkinSelectionTutorial>();
        },
        this);
}

bool QuestsManager::CheckIfOpenQuestPopupIsNeeded() const {
    return !m_noMoreQuests && !IsNeedToPlayFirstCinema() &&
           !IsQuestFinishedOrAllStepsCmpleted(LAST_QUEST_TO_AUTO_OPEN_QUEST_POPUP);
}

// It opens by itself at first; but the very first time the player learns where it is.
void QuestsManager::inviteToQuests() {
    const bool first = QuestLessons::isDue(m_game, QuestLessons::CLICK_QUEST_BTN_STEP_ID) &&
                       GetCurrentStepOfQuest(FIRST_QUEST_OF_THE_GAME) == 1;
    if (first)
        pointAtQuestButton();
    else
        SetAutoOpenPopupID(PopupID::Quest);
}

void QuestsManager::pointAtQuestButton() const {
    const SceneObject* display = island().getPanelUITransform();
    SceneObject* const button = display ? display->findBelow("ButtonQuest") : nullptr;
    if (button && !button->get<ClickOnQuestBtnTutorial>()) button->add<ClickOnQuestBtnTutorial>();
}

void QuestsManager::OpenQuest() {
    if (m_questPopup || m_cinemaPlayer) return;
    QuestLessons::learnt(m_game, QuestLessons::CLICK_QUEST_BTN_STEP_ID);
    if (!m_noMoreQuests && m_openedQuests.empty()) return ShowAreaOrDayCompletePopup();
    m_questPopup = std::make_unique<QuestPopupCtrl>(m_game, *this);
    m_questPopup->Show();
}
void QuestsManager::HideQuestPopup() { m_questPopup.reset(); }
void QuestsManager::playLevels() {
    HideQuestPopup();
    island().PlayRegularLevels();
}

void QuestsManager::ShowAreaOrDayCompletePopup() {
    HideQuestPopup();
    m_chapterEnd.show();
}

void QuestsManager::CreateQuestGuidePopup() {
    openGuide("TextHeaderQuest2", [this] { SetAutoOpenPopupID(PopupID::Quest); });
}
void QuestsManager::CreateQuestNotEnoughStarsPopup() {
    openGuide("TextHeaderQuest1", [this] { island().PlayRegularLevels(); });
}
void QuestsManager::openGuide(std::string_view head, std::function<void()> close) {
    HideQuestPopup();
    const SceneObject* guide = m_guide.ask(m_game.assetManager, "Assets/Bundles/Quest/QuestGuide",
        {{"Button", std::move(close)}, {"PlayButton", [this] { island().PlayRegularLevels(); }}});
    if (SceneObject* text = guide ? guide->findBelow(head) : nullptr) text->setActive(true);
}

// ---- A step: its stars, its scene, its end -----------------------------------------------------------------------

void QuestsManager::ClickOnQuest(int id) {
    const bool enough = canPay(id);
    m_game.feature<AudioManager>()->getSoundsProvider().RequestPlaySound(
        enough ? SOUND_EVENTS::SOUND_EVENTS_DO_QUEST_FOR_STARS
               : SOUND_EVENTS::SOUND_EVENTS_DO_QUEST_NO_STARS);
    if (!enough) return CreateQuestNotEnoughStarsPopup();
    m_selectedQuest = id;
    const int stars = GetQuestById(id)->starsOf(GetCurrentStepOfQuest(id));
    m_questPopup->ShowSpendStarAnimAndPlayQuest(id, stars, [this] { loadIslandAndStartQuest(); });
}

void QuestsManager::loadIslandAndStartQuest() {
    HideQuestPopup();
    const int where = QuestIDToIsland(m_selectedQuest);
    if (where == island().ActiveIsland() || m_selectedQuest == MAP_TUTORIAL_QUEST) return startCinemaPlayer();
    travelTo(
        where, [this] { startCinemaPlayer(); }, [] {});
}

// What the device lacks of that island is fetched first; whoever gives up stays where he is.
void QuestsManager::travelTo(int where, std::function<void()> then, const std::function<void()>& otherwise) {
    AssetManager& assets = m_game.assetManager;
    const auto travel = [this, where, then = std::move(then)] {
        m_whiteboard.GetData(LAST_DISCOVERED_ISLAND)->SetValue(where);
        island().LoadSpecificIsland(where, then);
    };
    if (assets.getMissingBundlesForIsland(where).empty()) return travel();
    SceneObject* const loading = assets.OpenPopup(LOADING_MAP_POPUP);
    if (!loading) return otherwise();
    loading->add<NextIslandDownloader>().Init(
        where,
        [&assets, travel, loading = Ref(loading)] {
            if (loading) assets.ClosePopup(loading->name(), *loading);
            travel();
        },
        otherwise);
}

void QuestsManager::startCinemaPlayer() {
    const int id = m_selectedQuest, step = GetCurrentStepOfQuest(id);
    play(id, step, [this, id, step] { questStepCompleted(id, step); });
}

void QuestsManager::play(int id, int step, std::function<void()> then) {
    const auto scenes = balanceFrom<QuestContentData>(m_game.assetManager.LoadFallbackBalanceAsset(
        fmt::format("Assets/Bundles/Quest/QuestData/Configs_{}.json", id)));
    if (!scenes || static_cast<std::size_t>(step) > scenes->QuestSteps.size()) {
        logError("quest {} has no scene for step {}", id, step);
        return then();
    }
    island().AcceptMoveCameraByPlayer(false);
    island().ResetCameraOrthographicSize();
    const Quest* quest = GetQuestById(id);
    SceneObject& stage = m_game.engine.scene.create(fmt::format("QuestPlayer_ {}", id));
    stage.add<MetaGameUIVisibilityController>();
    m_cinemaPlayer = stage.add<CinemaPlayer>();
    m_cinemaPlayer->Prepare({.Id = id, .NoSupperSkip = !quest || quest->NoSupperSkip},
        scenes->QuestSteps[static_cast<std::size_t>(step - 1)]);
    m_cinemaPlayer->OnCompete.connect(*this, [this, then = std::move(then)] {
        if (!m_cinemaPlayer) return;
        const std::function<void()> next = then;  // goes with the player
        KillPlayer();
        next();
    });
}

void QuestsManager::questStepCompleted(int id, int step) {
    const Quest quest = *GetQuestById(id);
    const int stars = quest.starsOf(step);
    const bool last = step >= quest.NumOfSteps();
    {
        const OneSave together(m_game.purse);
        if (stars > 0) m_game.purse.move({{STARS, -stars}}, {.source = MovementSource::Quests});
        m_whiteboard.GetData(STARS_REWARD)->SetValue(m_whiteboard.valueOf(STARS));
        stepOf(id) = last ? ALL_STEPS_FINISHED : step + 1;
        if (last) {
            m_whiteboard.RemoveData(WBHeaderQuestStep(id));
            m_whiteboard.SetKeyValue(WBHeaderQuestAction(id), QUEST_ENDED);
            m_whiteboard.GetData(LAST_COMPLETED_QUEST_ID)->SetValue(id);
            for (const int blocker : quest.blockers())
                m_whiteboard.SetKeyValue(WBHeaderQuestAction(blocker), QUEST_FINISHED);
        } else {
            m_whiteboard.SetKeyValue(WBHeaderQuestStep(id), step + 1);
        }
        if (last) OnQuestEnded(id);
        OnSpendStars(stars);
        OnQuestStepEnded(id, step);
        m_game.SaveWhiteboardData();
    }
    m_justPlayed = id;
    island().ForceShowMetaUI();
    if (id == LAST_QUEST_TO_AUTO_OPEN_QUEST_POPUP)
        pointAtQuestButton();  // from now on the player finds the way alone
    else if (!IsQuestFinished(LAST_QUEST_TO_AUTO_OPEN_QUEST_POPUP))
        SetAutoOpenPopupID(PopupID::Quest);
}

std::vector<int> QuestsManager::openedBy(int ended) const {
    std::vector<int> opened;
    for (const Quest& quest : m_currentDayQuests) {
        const std::vector<int> blockers = quest.blockers();
        if (std::ranges::find(blockers, ended) != blockers.end() && GetCurrentStepOfQuest(quest.Id) == 0 &&
            !IsQuestBlocked(quest.Id, ended))
            opened.push_back(quest.Id);
    }
    return opened;
}

std::vector<int> QuestsManager::HandleQuestEndAnimationFinished(int id) {
    const auto open = std::ranges::find(m_openedQuests, id);
    if (open == m_openedQuests.end() || GetCurrentStepOfQuest(id) != ALL_STEPS_FINISHED) return {};
    const auto place = static_cast<std::size_t>(open - m_openedQuests.begin());
    m_openedQuests.erase(open);
    stepOf(id) = QUEST_FINISHED;
    m_whiteboard.SetKeyValue(WBHeaderQuestAction(id), QUEST_FINISHED);
    const std::vector<int> next = openedBy(id);
    for (std::size_t i = 0; i < next.size(); ++i) openQuest(next[i], place + i);
    m_game.SaveWhiteboardData();
    return next;
}

Purse::Amounts QuestsManager::chapterReward() const {
    const auto table = balanceFrom<DayRewardData>(
        m_game.assetManager.GetDynamicTextAsset("Assets/Bundles/DayRewardData.json"));
    if (!table || !table->questArea.contains(m_area->Value())) return {};
    const auto& chapters = table->questArea.at(m_area->Value());
    const auto row = chapters.find(m_chapter->Value());
    if (row == chapters.end()) return {};
    const DayRewardData::DayReward& reward = row->second;
    return {{COINS, reward.gold}, {PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT, reward.a},
        {PREGAME_BOOSTER_CHARGED_CHIBI_COUNT, reward.b}, {PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT, reward.c},
        {PICKAXE_COUNT, reward.d}};
}

bool QuestsManager::takeReward() {
    const OneSave together(m_game.purse);
    m_game.purse.move(chapterReward(), {.action = ActionId::Reward, .source = MovementSource::ChapterReward});
    for (const Quest& quest : m_currentDayQuests) {
        m_whiteboard.RemoveData(WBHeaderQuestStep(quest.Id));
        m_whiteboard.RemoveData(WBHeaderQuestAction(quest.Id));
    }
    const int area = m_area->Value(), chapter = m_chapter->Value();
    const bool newArea = !IsDayExist(area, chapter + 1);
    m_area->SetValue(newArea ? area + 1 : area);
    m_chapter->SetValue(newArea ? 1 : chapter + 1);
    init(m_area->Value(), m_chapter->Value());
    if (!m_noMoreQuests) openFirstQuest();
    m_game.SaveWhiteboardData();
    return newArea;
}

void QuestsManager::OpenNextChapter() {
    if (CheckIfOpenQuestPopupIsNeeded()) SetAutoOpenPopupID(PopupID::Quest);
}

// ---- Scenes ------------------------------------------------------------------------------------------------------

void QuestsManager::serveScenes() {
    SceneServices& scenes = *m_game.feature<SceneServices>();
    scenes.announced = [this](int id, int playing) -> std::optional<SceneServices::Announced> {
        const Quest* quest = GetQuestById(id);
        if (!quest || IsQuestBlocked(id, playing)) return std::nullopt;
        return SceneServices::Announced{quest->PreviewImg, quest->Story};
    };
    scenes.inventory = InventoryAction::make;
    scenes.payGold = [this](int coins, const SceneServices::Done& done) {
        const auto pay = [this, coins] {
            m_game.purse.move(
                {{COINS, coins}}, {.action = ActionId::Reward, .source = MovementSource::Quests});
            return m_gold.root() ? Goods::collect(m_game.assetManager, *m_gold.root()) : 0;
        };
        const SceneObject* shown = m_gold.ask(
            m_game.assetManager, "Assets/Bundles/popup/Congratulations", {{"ButtonClose", done, pay}});
        if (!shown) return pay(), done();
        if (SceneObject* goods = shown->findBelow("Goods"))
            Goods::show(m_game.assetManager, COINS, coins, *goods);
    };
    scenes.steps["Area6Tutorial"] = [this](const SceneServices::Done& arrived) {
        SceneObject& lesson = m_game.engine.scene.create("AreasMapTutorial");
        lesson.add<AreasMapTutorial>().OnComplete.connect(*this, [this, arrived, lesson = Ref(lesson)] {
            if (!lesson) return;
            lesson->destroy();
            m_whiteboard.GetData(LAST_DISCOVERED_ISLAND)->SetValue(2);
            m_whiteboard.GetData(MAP_TUTORIAL_COMPLETED)->SetValue(1);
            island().ForceHideMetaUI();
            arrived();
        });
    };
}

bool QuestsManager::IsNeedToPlayFirstCinema() const {
    return m_whiteboard.HaveData(TUTORIAL_QUEST_GAINED_STARS) &&
           m_whiteboard.valueOf(TUTORIAL_QUEST_GAINED_STARS) == 0;
}

void QuestsManager::firstCinemaCompleted() {
    m_whiteboard.RemoveData(keyOf(TUTORIAL_QUEST_GAINED_STARS));
    island().ForceShowMetaUI();
    m_game.SaveWhiteboardData();
    inviteToQuests();
}

void QuestsManager::PauseActivePlayer() const {
    if (m_cinemaPlayer) m_cinemaPlayer->Pause();
}
void QuestsManager::ResumeActivePlayer() const {
    if (m_cinemaPlayer) m_cinemaPlayer->Resume();
}
void QuestsManager::KillPlayer() {
    if (!m_cinemaPlayer) return;
    m_cinemaPlayer->Kill();
    m_cinemaPlayer = nullptr;
    island().PlaysScene = nullptr;  // what follows may be saved
    island().AcceptMoveCameraByPlayer(true);
    island().ResetCameraOrthographicSize();
}
