/*
 * Plays the events of a rewarded video while a panel counts down from five to zero, one step a
 * second.
 */
#include "videos/LocalVideos.h"

#include "Feature.h"
#include "scene/Scene.h"
#include "ui/Text.h"

void LocalVideos::show() {
    constexpr int seconds = 5;
    const bool shown = m_panel.ask(Heart::of(m_scene)->assetManager, "Assets/Bundles/popup/LocalVideo",
        {{"ButtonClose", [this] { OnEvent(Event::closed); }}});
    if (!shown) return OnEvent(Event::failed);
    OnEvent(Event::opened);
    OnEvent(Event::started);
    count(seconds);
}

void LocalVideos::count(int left) {
    // Closing the panel early ends the countdown here, before any reward.
    if (!m_panel.isOpen()) return;
    m_panel.root()->need<Text>("Seconds").setText(std::to_string(left));
    if (left > 0) {
        m_scene.tweens().call(
            1, [this, left] { count(left - 1); }, m_panel.root());
        return;
    }
    m_panel.close();
    // The reward must come before `closed`, at which WatchAdsManager forgets what was to be
    // earned.
    for (const Event each : {Event::ended, Event::rewarded, Event::closed}) OnEvent(each);
}
