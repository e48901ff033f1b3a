/*
 * Scrolling is requested at first and carried out in a later frame, once `ready` agrees.
 */
#include "widgets/ScrollToDownItem.h"

#include "scene/SceneObject.h"
#include "ui/Layout.h"
#include "ui/ScrollView.h"
#include "widgets/ScreenFitting.h"

void ScrollToDownItem::wake() { m_originalAnchoredPosition = object().anchoredPosition(); }

void ScrollToDownItem::PositionAboveKeyboard() {
    ScrollDownRequired();
    // The reach has to be measured from the original place, or repeated calls would add up. A
    // reach of 120 lifts by 120, a negative one by nothing.
    ResetToOriginalPosition();
    object().setAnchoredPosition(
        m_originalAnchoredPosition + glm::vec2(0, std::max(reachBelowKeyboard(object()), 0.f)));
}

void ScrollToDownItem::ResetToOriginalPosition() { object().setAnchoredPosition(m_originalAnchoredPosition); }

void ScrollToDownItem::frame() {
    if (!m_scrollDownRequired || (ready && !ready())) return;
    m_scrollDownRequired = false;
    auto* view = object().get<ScrollView>();
    if (!view || !view->content()) return;
    if (auto* layout = view->content()->get<LayoutGroup>()) layout->layOutNow();
    view->setNormalisedPosition({0, 0});
}
