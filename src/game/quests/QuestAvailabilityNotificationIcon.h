#pragma once

#include "scene/ComponentType.h"

// For the island's quest button: marks it when there is something to do behind it, or something new to see. A
// chapter's present has a mark of its own.
class QuestAvailabilityNotificationIcon : public Component {
public:
    Ref<SceneObject> IconGO, Present;
    RECORD(QuestAvailabilityNotificationIcon, IconGO, Present)

protected:
    void start() override;
    void enable() override;
};
