#pragma once

#include "popups/OwnedPopup.h"
#include "time/Routine.h"

class LinkAnswer;

// A page of the web that the player wants to read, or the game's own one where nothing on the device opens
// that. If the game has none, it says so.
class WebPage : public Tracked {
public:
    // `from` is the popup in which the player asks for it, and `ownPage` the key of the game's own page. The
    // device may take long to say that it opens nothing. If the player has gone elsewhere by then,
    // nothing follows.
    void open(SceneObject& from, const std::string& url, std::string_view ownPage = {});

private:
    Routine showOwn(Ref<SceneObject> from, LinkAnswer opens, std::string ownPage);

    RoutineId m_waits = RoutineId::none;  // for the page that was asked for last
    OwnedPopup m_own;
};
