#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"

// Tells when the player swipes to the left or right, wherever on the screen: fast, or far enough. A
// drag that was neither is cancelled.
class TouchControl : public Component {
public:
    Event<> OnSwipeLeft, OnSwipeRight, OnCancelDrag;

    void Pause() { m_paused = true; }
    void Resume();
    void DragStarted() { m_paused = false; }
    void DragEnded() { m_cancelCounter = 0.2f; }  // cancels the drag soon, unless it was a swipe

protected:
    void frame() override;

private:
    enum class Swipe { _SwipeNone, _SwipeLeft, _SwipeRight };
    void read();
    void judge();

    static constexpr float m_constMinTouchTime = 0.05f;
    glm::vec2 fp{0, 0}, lp{0, 0};  // where the touch began and was last
    float m_fTime = 0, m_lTime = 0, m_Time = 0;
    bool m_paused = false, m_localReset = false;
    float m_cancelCounter = -1;
    Swipe m_swipe = Swipe::_SwipeNone;
};
