/*
 * Scrolls a list to its lower end on request and lifts it above the keyboard. Each move starts
 * from the position kept on waking, so lifts don't add up.
 */
#include "ui/ScrollToDownItem.h"

#include "scene/SceneObject.h"
#include "ui/Layout.h"
#include "ui/ScrollView.h"

void ScrollToDownItem::wake() { m_originalAnchoredPosition = object().anchoredPosition(); }

// A keyboard takes the lower half of the screen.
void ScrollToDownItem::PositionAboveKeyboard() {
    ScrollDownRequired();
    // Measured from the original place; otherwise a second call would find the item already lifted
    // and drop it again.
    ResetToOriginalPosition();
    const SceneObject* screen = &object();
    while (screen->parent()) screen = screen->parent();
    // A corner at y -300 gives a lift of 300, one at 50 gives none.
    const float below = -screen->toLocal(object().worldCorners()[0]).y;
    object().setAnchoredPosition(m_originalAnchoredPosition + glm::vec2(0, std::max(below, 0.f)));
}

void ScrollToDownItem::ResetToOriginalPosition() { object().setAnchoredPosition(m_originalAnchoredPosition); }

void ScrollToDownItem::frame() {
    if (!m_scrollDownRequired || (ready && !ready())) return;
    // Cleared before the checks, so a request without a view is dropped, not retried.
    m_scrollDownRequired = false;
    auto* view = object().get<ScrollView>();
    if (!view || !view->content()) return;
    // New rows must count in the content's height before the lower end is sought.
    if (auto* layout = view->content()->get<LayoutGroup>()) layout->layOutNow();
    view->setNormalisedPosition({0, 0});
}
