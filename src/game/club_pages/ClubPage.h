#pragma once

#include "popups/ButtonForwarder.h"

class ClubsManager;
class Heart;
namespace Clubs {
class Clubs;
}

// Base of the pages in the popup of clubs, and of similar pages elsewhere: a component on the root of the
// page's template. Any press may put another page in its place. The page is then destroyed at the end of the
// frame, so that the press can be finished.
class ClubPage : public Component {
protected:
    void wake() final;  // does nothing without a game, as in a gallery
    virtual void begin() = 0;
    void answer(std::vector<ButtonForwarder::Answer> buttons);  // for the buttons of this page

    [[nodiscard]] Heart& game() const;
    [[nodiscard]] ClubsManager& manager() const;
    [[nodiscard]] Clubs::Clubs& clubs() const;
};
