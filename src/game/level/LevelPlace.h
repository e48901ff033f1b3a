#pragma once

#include "scene/ComponentType.h"

#include <string>
#include <vector>

// What lies behind the board: one of several templates, another one for each chapter of so many levels.
class LevelPlace : public Component {
public:
    std::vector<std::string> places;
    int levels = 1;
    static constexpr auto record() {
        return fields(field(&LevelPlace::places, "places"), field(&LevelPlace::levels, "levels"));
    }

protected:
    void start() override;
};
