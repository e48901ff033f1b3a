/*
 * Reports how the player goes through the steps of quests and through videos that pay a reward.
 * When a step starts, m_scene is made anew; taps, closed dialogs and a chosen look then fill it
 * until the end of the step turns it into numbers. Both step records get their common fields from
 * describe(), which can refuse a step. Videos share a key in m_reports.adWatch, which
 * MovementReports reads for the reward.
 */
#include "reports/QuestReports.h"

#include "Engine.h"
#include "data/Digest.h"
#include "quests/QuestsManager.h"
#include "reports/MovementReports.h"
#include "scenes/SceneServices.h"
#include "videos/WatchAdsManager.h"

void QuestReports::begin(Heart& game) {
    // Quests may be missing from a game, and then their signals are left out. SceneServices and
    // WatchAdsManager are used below without such a check, so both features must exist before
    // begin() is called.
    if (auto* quests = game.feature<QuestsManager>()) {
        quests->OnQuestStepShown.connect(
            *this, [this](int quest, int step) { ReportProgressStartQuest(false, quest, step); });
        quests->OnQuestStepStarted.connect(*this, [this](int quest, int step, int dialogs) {
            // Replacing the whole struct also sets the index of the dialog back to 0 and drops an
            // old choice of look. Without this, taps from the last step would count for the new
            // one.
            m_scene = {.m_dialogsClickedOn = std::vector<bool>(static_cast<std::size_t>(dialogs))};
            ReportProgressStartQuest(true, quest, step);
        });
        quests->OnQuestStepEnded.connect(this, &QuestReports::ReportProgressFinishQuest);
        quests->OnQuestWindowClosed.connect(this, &QuestReports::ReportQuestWindow);
    }
    SceneServices& scenes = *game.feature<SceneServices>();
    scenes.OnDialogTapped.connect(*this, [this] {
        // The index moves on with each closed dialog, so after the last of three it is 3 and names
        // none. The check keeps a late tap from writing past the end.
        if (m_scene.m_currentDlgIdx < m_scene.m_dialogsClickedOn.size())
            m_scene.m_dialogsClickedOn[m_scene.m_currentDlgIdx] = true;
    });
    scenes.OnDialogClosed.connect(*this, [this] { ++m_scene.m_currentDlgIdx; });
    scenes.OnSkinSelected.connect(*this, [this](const std::string& item, int skin) {
        m_scene.ItemId = item;
        // Reports count looks from 1, since 0 says that the player had no choice.
        m_scene.Skin = skin + 1;
    });
    WatchAdsManager& videos = *game.feature<WatchAdsManager>();
    videos.OnWatch.connect(this, &QuestReports::ReportProgressStartAdWatch);
    videos.OnWatched.connect(this, &QuestReports::ReportProgressFinishAdWatch);
}

// ---- Steps --------------------------------------------------------------------------------------

std::string QuestReports::keyOf(int quest, int step) { return fmt::format("Quest_{}_{}", quest, step); }

int QuestReports::QuestProgres::GetSkipPercentage() const {
    // A step without dialogs has nothing to skip; returning here also avoids dividing by zero.
    if (m_dialogsClickedOn.empty()) return 0;
    const auto missed = static_cast<float>(std::ranges::count(m_dialogsClickedOn, false));
    // The fraction is cut off, not rounded: one untapped dialog out of three gives 33, two give
    // 66.
    return static_cast<int>(missed / static_cast<float>(m_dialogsClickedOn.size()) * 100);
}

bool QuestReports::describe(BOBaseEvent& event, int id, int step, std::string_view where) const {
    const Quest* quest = game().feature<QuestsManager>()->GetQuestById(id);
    // -1 stands for any reason why the cost can't be told: an unknown quest or a step below 1. A
    // negative cost from the quest itself is refused in the same way.
    const int stars = quest && step >= 1 ? quest->starsOf(step) : -1;
    if (stars < 0) {
        game().engine.crashes.log(fmt::format("QuestId:{}, Step:{}", id, step));
        game().engine.crashes.reportException(
            fmt::format("Bad {} in {}", step < 1 ? "quest step" : "Star Cost", where));
        return false;
    }
    // quest can't be null any more, since a missing one has left stars at -1.
    event.set({{category_id, "2"}, {category_type, "Quest"}, {is_time_depended, 0}, {keyid, keyOf(id, step)},
        {keyname, quest->Story}, {attribute_name1, BOProduct::Stars}, {attribute_value1, stars}});
    return true;
}

void QuestReports::tellService(std::string_view event, std::string_view what, int quest, int step) const {
    CrashReports& service = game().engine.crashes;
    service.log(fmt::format("Quest step {}: QuestID: {}, StepID: {}", what, quest, step));
    service.logEvent(event, {{"ID", std::int64_t{quest}}, {"Step", std::int64_t{step}}});
}

void QuestReports::ReportProgressStartQuest(bool started, int quest, int step) {
    // The service hears of started steps alone, not of shown ones, and before describe() is asked.
    // So it also learns of a step whose record is then refused.
    if (started) tellService("QuestStart", "start", quest, step);
    BOBaseEvent event(BOKind::BOProgressStartQuest);
    if (describe(event, quest, step, "ReportProgressStartQuest"))
        m_reports.report(std::move(event), {{progress_type, started ? "3" : "1"}});
}

void QuestReports::ReportProgressFinishQuest(int quest, int step) {
    BOBaseEvent event(BOKind::BOProgressFinishQuest);
    if (describe(event, quest, step, "ReportProgressFinishQuest"))
        m_reports.report(
            std::move(event), {{state, 1}, {progress_type, "4"}, {attribute_value3, m_scene.Skin},
                                  {attribute_value4, m_scene.GetSkipPercentage()},
                                  {attribute_name4, m_scene.GetIsDialogSkiped() ? "1" : "0"}});
    // The choice is taken out even if the record above was refused, so that it is reported once.
    // This must follow that record, which still reads m_scene.Skin.
    const std::string item = std::exchange(m_scene.ItemId, "");
    const int skin = std::exchange(m_scene.Skin, 0);
    if (!item.empty()) m_movements.ReportProductMovementArtChange(item, skin, 0, true);
    tellService("QuestEnd", "end", quest, step);
}

void QuestReports::ReportQuestWindow(QuestCloseReason reason, const std::array<std::int64_t, 3>& shownFor) {
    // The array's order isn't that of the attributes: its second time, for events, goes to
    // attribute_value14, and its third to attribute_value13.
    const auto& [quests, events, things] = shownFor;
    m_reports.report(BOKind::BOQuestWindow,
        {{log_source_id, "27"}, {player_action_id, static_cast<int>(reason)}, {attribute_value12, quests},
            {attribute_value13, things}, {attribute_value14, events}});
}

// ---- Videos -------------------------------------------------------------------------------------

// A video makes three records with one key: when it is offered, begun and watched. Until it was watched,
// no other offer is reported.
void QuestReports::ReportProgressStartAdWatch(AdSource source, bool started) {
    if (!started && m_adPresent) return;
    // A new key is made only if no video was present. An offer makes the key and the start that
    // follows keeps it; a start without an offer makes its own.
    if (!std::exchange(m_adPresent, true)) m_reports.adWatch = Guid::random().text();
    // Kept because the signal for a watched video doesn't say where the video was offered.
    m_adSource = static_cast<int>(source);
    m_reports.report(BOKind::BOProgressStartAdWatch,
        {{category_id, "4"}, {category_type, "Reward Video"}, {keyid, m_reports.adWatch},
            {progress_type, started ? "3" : "1"},
            {attribute_name1, source == AdSource::QuestsWindow ? "Quests window" : "No more lives window"},
            {attribute_value1, m_adSource}});
}

void QuestReports::ReportProgressFinishAdWatch() {
    // Lets the next offer make a new key. The old key stays in m_reports until then, for the
    // reward.
    m_adPresent = false;
    m_reports.report(BOKind::BOProgressFinishAdWatch,
        {{category_id, "4"}, {category_type, "Reward Video"}, {keyid, m_reports.adWatch},
            {progress_type, "5"},
            {attribute_name1, m_adSource == static_cast<int>(AdSource::QuestsWindow)
                                  ? "Quests window"
                                  : "No more lives window"},
            {attribute_value1, m_adSource}});
}
