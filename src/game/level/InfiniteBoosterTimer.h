#pragma once

#include "player/WhiteboardPredefinedId.h"
#include "player/ids/BoosterIds.h"
#include "scene/Component.h"
#include "scene/Values.h"
#include "ui/Text.h"

// Shows how long an infinite booster still runs. When it ends, `TurnOnGO` appears in place of `TurnOffGO`.
class InfiniteBoosterTimer : public Component {
public:
    Ref<SceneObject> TurnOnGO, TurnOffGO;
    Ref<Text> m_timer;
    void setBoosterID(WhiteboardPredefinedId id) { m_boosterID = id; }
    RECORD(InfiniteBoosterTimer, TurnOnGO, TurnOffGO, m_timer)

protected:
    void frame() override;

private:
    WhiteboardPredefinedId m_boosterID = INFINITE_BOOSTER_BOMB;
};
