#pragma once

#include "base/Ref.h"
#include "catalogue/Coordinates.h"

#include <functional>
#include <vector>

class LevelManager;

// Stands between the finger and the board while a lesson waits for a certain tap. When it is destroyed, taps
// go to the level again.
class InputCtrl : public Tracked {
public:
    using ActiveSlotClick = std::function<void()>;

    explicit InputCtrl(LevelManager& level);
    ~InputCtrl() override;

    // From now on only these cells take taps. The handler is called just before the board gets the tap.
    void SetActiveSlots(std::vector<Vec2> cells, ActiveSlotClick onActiveSlotClick);
    void IgnoreGameClick() { SetActiveSlots({}, {}); }  // no cell takes taps

private:
    void GameClick(int x, int y);

    Ref<LevelManager> m_level;  // may end before its lesson
    std::vector<Vec2> m_activeSlots;
    ActiveSlotClick m_onActiveSlotClick;
};
