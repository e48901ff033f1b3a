#pragma once

#include "scene/ComponentType.h"

// On the island's quest button: marks it when there is something to do behind it, or something new to see.
class QuestAvailabilityNotificationIcon : public Component {
public:
    Ref<SceneObject> IconGO;
    RECORD(QuestAvailabilityNotificationIcon, IconGO)

protected:
    void start() override;
    void enable() override;
};
