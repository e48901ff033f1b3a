#include "ui/CanvasGroup.h"

#include "render/DrawList.h"

#include <algorithm>

bool CanvasGroup::enter(DrawList& list) {
    if (alpha <= 0) return false;
    m_before = list.tint().a;
    list.setTint(list.tint().withAlpha(m_before * std::min(alpha, 1.f)));
    return true;
}

void CanvasGroup::leave(DrawList& list) { list.setTint(list.tint().withAlpha(m_before)); }
