#pragma once

#include "scene/ComponentType.h"

// On the list of quests: a last card offers a video for coins, when there is one.
class WatchAdsQuestStrip : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void start() override;
};
