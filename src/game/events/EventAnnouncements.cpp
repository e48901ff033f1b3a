#include "events/EventAnnouncements.h"

#include "events/GameEventsManager.h"

namespace {

using enum EventType;
constexpr std::pair<EventType, std::string_view> announcements[] = {
    {INFINITE_LIVES, "Assets/Bundles/popup/SpecialEventInfinityPopup_v2"},
    {INFINITE_LIVES_20_MARKS, "Assets/Bundles/popup/20Marks/20MarksOpenEvent"},
    {WIN_STREAK, "Assets/Bundles/popup/SpecialEventWinStreakPopup_v2"},
};

}  // namespace

void EventAnnouncements::begin() {
    for (const auto& [type, popup] : announcements) {
        GameEvent& event = m_game.feature<GameEventsManager>()->getGameEvent(type);
        m_game.popups.AddApplicant(event, event.row().startPopup, [this, &event, key = popup] {
            const auto play = [this] { m_game.hud.press("ButtonPlay"); };
            if (m_popup.ask(m_game.assetManager, key, {{"ContinueButton", play}}))
                event.OnAnnouncementPopupShown();
        });
    }
}
