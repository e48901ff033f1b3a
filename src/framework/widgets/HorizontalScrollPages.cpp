#include "widgets/HorizontalScrollPages.h"

#include "scene/Scene.h"

#include <cmath>

// Scrolls to a page. The pages lie in the content, which is one page wide. The pages move one step to the one
// side and the content one step to the other, so nothing jumps. Then the view's own spring brings the
// content back.
void HorizontalScrollPages::ScrollToPage(int page) {
    if (fixedScrollMode || page < 0 || page >= NumberPages || page == m_indexCurrentPage || !content() ||
        !m_pages)
        return;
    movement = ScrollMovement::elastic;
    const glm::vec2 at = content()->anchoredPosition();
    if (m_indexCurrentPage >= 0)
        content()->setAnchoredPosition(
            {at.x + width() * static_cast<float>(page - m_indexCurrentPage), at.y});
    m_indexCurrentPage = page;
    place();
    OnSwitchPageIndex(page);
}

void HorizontalScrollPages::SetFixedScrollMode(bool fixedMode) {
    fixedScrollMode = fixedMode;
    if (fixedMode) movement = ScrollMovement::clamped;
}

void HorizontalScrollPages::start() {
    m_indexCurrentPage = std::max(m_indexCurrentPage, 0);
    ScrollView::start();
}

void HorizontalScrollPages::place() {
    m_pages->setAnchoredPosition(
        {-width() * static_cast<float>(m_indexCurrentPage), m_pages->anchoredPosition().y});
}

void HorizontalScrollPages::lateFrame() {
    if (content() && m_pages) place();  // the screen may have become wider
    ScrollView::lateFrame();
    if (!fixedScrollMode) tellMovement();
}

void HorizontalScrollPages::tellMovement() {
    const bool moves = velocity().x != 0;
    if (moves == std::exchange(m_moves, moves)) return;
    if (moves) return OnMovementStarted();
    disableTouchMode = false;
    OnMovementEndeded();
}

void HorizontalScrollPages::dragBegins(const PressEvent& press) {
    if (touchable()) ScrollView::dragBegins(press);
}

// Drags move the pages freely, except beyond the first and the last one.
void HorizontalScrollPages::dragMoves(const PressEvent& press) {
    if (!touchable()) return;
    const float pulled = content() ? content()->anchoredPosition().x : 0;
    const bool beyond =
        (m_indexCurrentPage == 0 && pulled > 0) || (m_indexCurrentPage == NumberPages - 1 && pulled < 0);
    movement = beyond ? ScrollMovement::elastic : ScrollMovement::unrestricted;
    ScrollView::dragMoves(press);
}

void HorizontalScrollPages::dragEnds(const PressEvent& press) {
    constexpr Seconds quick = 0.3;
    constexpr float inch = 2.4f, dragsInAnInch = 5;
    ScrollView::dragEnds(press);
    if (fixedScrollMode) return;
    movement = ScrollMovement::elastic;
    if (disableTouchMode || !content()) return;
    const glm::vec2 way = press.at - press.from;
    const float swipe =
        scene().shared<Presses>().dragThreshold() * dragsInAnInch * SwipeLengthCentimetre / inch;
    const float pulled = content()->anchoredPosition().x, enough = PercentPageScroll * width();
    if (press.held < quick && std::abs(way.x) >= std::abs(way.y) && std::abs(way.x) > swipe)
        ScrollToPage(m_indexCurrentPage + (way.x < 0 ? 1 : -1));
    else if (std::abs(pulled) > enough)
        ScrollToPage(m_indexCurrentPage + (pulled < 0 ? 1 : -1));
}
