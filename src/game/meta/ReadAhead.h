#pragma once

#include "Feature.h"
#include "scene/Template.h"

// While the player only looks at the island, reads the templates that he may open at any moment, one after
// the other, and keeps them (preloading): what a press opens is there at once. A template that hasn't had its
// turn yet is read when it is needed.
class ReadAhead : public Feature {
public:
    explicit ReadAhead(Heart& game);
    void want(std::initializer_list<std::string> templates);  // wanting one twice changes nothing

private:
    void goOn();

    Heart& m_game;
    std::vector<std::string> m_wanted;
    std::vector<Asset<Template>> m_read;  // in the order of `m_wanted`
    bool m_goesOn = false;
};
