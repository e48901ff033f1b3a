#pragma once

#include "scene/ComponentType.h"

// Adds a last card to the list of quests, which offers a video for coins when there is one.
class WatchAdsQuestStrip : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void start() override;
};
