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

void EventAnnouncements::open(GameEvent& event, bool asked) {
    const auto play = [this] { m_game.hud.press("Play"); };
    const SceneObject* popup = m_popup.ask(
        m_game.assetManager, event.row().announcement, {{"ContinueButton", play}, {"ButtonClose"}});
    if (!popup) return;
    if (!asked) leadOnlyIntoEvent(*popup);
    popup->need<ButtonForwarder>().answer(*this, {{"ButtonInfo", [this, &event] { explain(event); }}});
    event.OnAnnouncementPopupShown();
}

// The guide of an event that runs closes with the event.
void EventAnnouncements::explain(const GameEvent& event) {
    if (event.row().guide.empty()) return;
    SceneObject* const guide = m_guide.ask(m_game.assetManager, event.row().guide, {{"ButtonClose"}});
    if (!guide || !event.isInProcess()) return;
    OpenQuestion::on(
        *guide, [&event] { return event.isInProcess(); }, [this] { m_guide.close(); });
}
