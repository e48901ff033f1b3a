#include "events/EventAnnouncements.h"

#include "events/EventWidgets.h"
#include "events/GameEventsManager.h"
#include "meta/Shelf.h"
#include "player/MonotonicTimer.h"
#include "popups/ButtonForwarder.h"
#include "popups/ExitScreen.h"
#include "popups/OpenQuestion.h"
#include "widgets/ClickButton.h"
#include "widgets/Parts.h"

void EventAnnouncements::begin() {
    for (const EventRow& row : eventRows())
        if (!row.announcement.empty()) add(m_game.feature<GameEventsManager>()->getGameEvent(row.type));
}

void EventAnnouncements::add(GameEvent& event) {
    constexpr int behindOffersAndLeagues = 50;
    m_game.popups.AddApplicant(event, event.row().startPopup, [this, &event] { open(event, false); });
    ShelfButton& button = m_game.feature<Shelf>()->add(
        event.row().button, behindOffersAndLeagues, *this, [this, &event] { open(event, true); });
    auto& events = *m_game.feature<GameEventsManager>();
    for (Event<GameEvent&>* changed :
        {&events.OnEventStart, &events.OnValueChanged, &events.OnEventComplete, &events.OnEventFinish})
        changed->connect(*this, [this, &event, &button](const GameEvent& each) {
            if (&each == &event) refresh(event, button);
        });
}

void EventAnnouncements::refresh(const GameEvent& event, ShelfButton& button) const {
    if (!event.isActive()) return button.hide();
    button.show({.endsAt = m_game.clock.getTotalSecondsNow() + event.secondsToFinish(),
        .progress = event.progress()});
}

void leadOnlyIntoEvent(const SceneObject& announcement) {
    showPart(announcement, "ButtonClose", false);
    announcement.need<ExitScreen>().specialQuitButton =
        announcement.find<ClickButton>("Panel/ContinueButton");
}

void closeWithRun(SceneObject& shown, OwnedPopup& popup, const GameEvent& event) {
    if (!event.isInProcess()) return;
    OpenQuestion::on(
        shown, [&event] { return event.isInProcess(); }, [&popup] { popup.close(); });
}

void EventAnnouncements::open(GameEvent& event, bool asked) {
    const auto play = [this] { m_game.hud.press("Play"); };
    SceneObject* const popup = m_popup.ask(
        m_game.assetManager, event.row().announcement, {{"ContinueButton", play}, {"ButtonClose"}});
    if (!popup) return;
    if (!asked) leadOnlyIntoEvent(*popup);
    closeWithRun(*popup, m_popup, event);
    popup->need<ButtonForwarder>().answer(*this, {{"ButtonInfo", [this, &event] { explain(event); }}});
    event.OnAnnouncementPopupShown();
}

void EventAnnouncements::explain(const GameEvent& event) {
    if (event.row().guide.empty()) return;
    if (SceneObject* guide = m_guide.ask(m_game.assetManager, event.row().guide, {{"ButtonClose"}}))
        closeWithRun(*guide, m_guide, event);
}
