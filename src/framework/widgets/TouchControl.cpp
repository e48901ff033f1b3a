#include "widgets/TouchControl.h"

#include "input/Input.h"
#include "render/Visuals.h"
#include "scene/Scene.h"

#include <cmath>

void TouchControl::Resume() {
    m_paused = false;
    m_fTime = m_lTime = 0;
    m_swipe = Swipe::_SwipeNone;
}

void TouchControl::frame() {
    if (m_paused) {
        m_localReset = true;
        return;
    }
    read();
    const auto time = static_cast<float>(scene().clock().frame());
    m_Time += time;
    if (m_swipe != Swipe::_SwipeNone) judge();
    if (m_cancelCounter > 0 && (m_cancelCounter -= time) <= 0) OnCancelDrag();
}

// Notes where a touch begins and moves, and whether it was a swipe. A touch that began during a pause
// doesn't count.
void TouchControl::read() {
    for (const Touch& touch : scene().shared<Input>().touches()) {
        if (touch.phase == TouchPhase::began) {
            m_localReset = false;
            fp = lp = touch.at;
            m_fTime = m_lTime = m_Time;
        }
        if (m_localReset) continue;
        if (touch.phase == TouchPhase::moved) {
            lp = touch.at;
            m_lTime = m_Time;
        }
        if (touch.phase == TouchPhase::ended && fp.x != lp.x)
            m_swipe = fp.x > lp.x ? Swipe::_SwipeLeft : Swipe::_SwipeRight;
    }
}

void TouchControl::judge() {
    // `far` and `farAtOnce` are in widths of the screen, `fast` in widths per second.
    constexpr float fast = 0.9f, far = 0.35f, farAtOnce = 0.1f;
    m_cancelCounter = -1;
    Event<>& swiped =
        std::exchange(m_swipe, Swipe::_SwipeNone) == Swipe::_SwipeLeft ? OnSwipeLeft : OnSwipeRight;
    if (swiped.empty()) return;
    const float way = std::abs(fp.x - lp.x) / static_cast<float>(scene().shared<Visuals>().screen.x);
    const float time = m_lTime - m_fTime;
    const bool meant = way > fast * time || way > far || (way > farAtOnce && time < m_constMinTouchTime);
    (meant ? swiped : OnCancelDrag)();
}
