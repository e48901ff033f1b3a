#include "events/EventsOnIsland.h"

#include "IslandMoments.h"
#include "base/Log.h"
#include "clips/Animation.h"
#include "content/AssetManager.h"
#include "events/EventTexts.h"
#include "events/GameEventsManager.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"

void EventsOnIsland::begin() {
    constexpr std::string_view file = "GameEventsMetagame.json";
    EventTexts::Faults faults;
    const auto places = EventTexts::islandObjects(
        m_game.assetManager.GetDynamicTextAsset(fmt::format("Assets/Bundles/{}", file)), file, faults);
    for (const std::string& fault : faults) logError("{}", fault);
    for (const auto& [type, place] : places.EventItems) {
        const GameEvent& event = m_game.feature<GameEventsManager>()->getGameEvent(type);
        expect(*m_guests.emplace_back(std::make_unique<Guest>(Guest{event, place})));
    }
}

void EventsOnIsland::expect(Guest& guest) {
    const auto when = [&](Event<GameEvent&>& moment, auto what) {
        moment.connect(*this, [&guest, what](const GameEvent& event) {
            if (&event == &guest.event) what();
        });
    };
    auto& events = *m_game.feature<GameEventsManager>();
    const auto add = [this, &guest] { AddMetaGameObject(guest); };
    when(events.OnNewEvent, [&guest] { guest.comes = true; });
    when(events.OnEventStart, add);
    when(events.OnEventFinish, [&guest] { leave(guest); });
    when(events.OnEventComplete, [&guest] { leave(guest); });
    m_game.islandMoments.shown.connect(*this, [add](int) { add(); });
    m_game.whiteboard.GetData(MetagameItem::stateKey(guest.place.metaGameItemID))
        ->OnValueChange.connect(*this, [&guest, add](WhiteboardData&, const WhiteBoardEventArgs&) {
            guest.comes = true;
            add();
        });
}

void EventsOnIsland::AddMetaGameObject(Guest& guest) const {
    auto* const island = m_game.feature<MetaGame>();
    if (guest.object || !guest.event.isActive() || !island || !island->isMetaGameActive()) return;
    const MetagameItem* const place = island->GetMetagameItem(guest.place.metaGameItemID);
    if (!place || place->GetState() == 0) return;
    const Asset<Template> asset = m_game.assetManager.LoadIslandMetagameItemAsset(guest.place.eventAsset);
    if (!asset) return;
    guest.object = place->scene().instantiate(*asset, &place->object());
    auto* const clips = guest.object->get<Animation>();
    if (!clips) return;
    if (std::exchange(guest.comes, false)) clips->play("entrance");
    clips->queueCrossFade("idle", 0.3);
}

void EventsOnIsland::leave(const Guest& guest) {
    if (!guest.object) return;
    auto* const clips = guest.object->get<Animation>();
    guest.object->destroyAfter(clips ? clips->play("exit") : 0);
}
