#pragma once

#include "Feature.h"
#include "scene/Template.h"

// Reads what the player may open at any moment while he only looks at the island, one template
// after the other, and keeps it: what a press opens is there at once. Until then each is read when
// it is needed.
class ReadAhead : public Feature {
public:
    explicit ReadAhead(Heart& game);
    void want(std::initializer_list<std::string> templates);  // again: that changes nothing

private:
    void goOn();

    Heart& m_game;
    std::vector<std::string> m_wanted;
    std::vector<Asset<Template>> m_read;  // the first so many of them
    bool m_goesOn = false;
};
