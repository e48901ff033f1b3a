#pragma once

#include "app/Whiteboard.h"
#include "scene/SceneObject.h"

namespace Quorb {
class Board;
}

// The button of the legendary shovel, for players who have one.
class LegendaryShovelBooster {
public:
    LegendaryShovelBooster(SceneObject& holder, const Whiteboard& whiteboard);

    [[nodiscard]] bool Selected() const { return m_selected; }
    void SetState(bool selected);  // hides the button when there is no shovel left
    [[nodiscard]] bool CanBeSelected(Quorb::Board* board = nullptr) const;
    [[nodiscard]] SceneObject* ButtonHolder() const { return holder_.get(); }

private:
    Ref<SceneObject> holder_, m_buttonAmount, m_buttonSelected;
    const Whiteboard& whiteboard_;
    bool m_selected = false;
};
