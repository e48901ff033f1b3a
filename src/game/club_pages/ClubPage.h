#pragma once

#include "ui/ButtonForwarder.h"

class ClubsManager;
class Heart;
namespace Clubs {
class Clubs;
}

// Base of the pages in the popup of clubs, and of others that live from them: a component on the root of the page's template. Another page may take its place at any
// press. It then goes at the end of the frame, so that whatever led there can finish.
class ClubPage : public Component {
protected:
    void wake() final;  // nothing where there is no game, as in a gallery
    virtual void begin() = 0;
    void answer(std::vector<ButtonForwarder::Answer> buttons);  // of this page

    [[nodiscard]] Heart& game() const;
    [[nodiscard]] ClubsManager& manager() const;
    [[nodiscard]] Clubs::Clubs& clubs() const;
};
