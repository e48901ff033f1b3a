#pragma once

#include "player/Whiteboard.h"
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
    [[nodiscard]] SceneObject* ButtonHolder() const { return m_holder.get(); }

private:
    Ref<SceneObject> m_holder, m_buttonAmount, m_buttonSelected;
    const Whiteboard& m_whiteboard;
    bool m_selected = false;
};
