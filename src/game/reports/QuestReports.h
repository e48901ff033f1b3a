#pragma once

#include "reports/BOReports.h"

class MovementReports;
enum class AdSource;
enum class QuestCloseReason;

// Reports the story's steps: that they are offered, begun and done, and how their scenes were watched. Also
// reports the videos that pay a reward.
class QuestReports : public ReportFamily {
public:
    QuestReports(BOReports& reports, MovementReports& movements)
        : ReportFamily(reports), m_movements(movements) {}
    void begin(Heart& game);
    [[nodiscard]] static std::string keyOf(int quest, int step);

private:
    void ReportProgressStartQuest(bool started, int quest, int step);
    void ReportProgressFinishQuest(int quest, int step);
    void tellService(std::string_view event, std::string_view what, int quest, int step) const;
    void ReportQuestWindow(QuestCloseReason reason, const std::array<std::int64_t, 3>& shownFor);
    void ReportProgressStartAdWatch(AdSource source, bool started);
    void ReportProgressFinishAdWatch();
    [[nodiscard]] bool describe(BOBaseEvent& event, int quest, int step, std::string_view where) const;

    // How the player watches the scene that plays: which of its dialogs he taps.
    struct QuestProgres {
        std::vector<bool> m_dialogsClickedOn = {};
        std::size_t m_currentDlgIdx = 0;
        std::string ItemId = {};  // the thing for which he has chosen a look
        int Skin = 0;
        [[nodiscard]] int GetSkipPercentage() const;
        [[nodiscard]] bool GetIsDialogSkiped() const {
            return !m_dialogsClickedOn.empty() && !m_dialogsClickedOn.back();
        }
    };
    MovementReports& m_movements;
    QuestProgres m_scene;
    bool m_adPresent = false;  // a video is offered or watched
    int m_adSource = 0;
};
