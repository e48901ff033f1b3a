#include "ui/CanvasGroup.h"

#include "render/DrawList.h"

#include <algorithm>

bool CanvasGroup::enter(DrawList& list) {
    if (alpha <= 0) return false;
    before_ = list.tint().a;
    list.setTint(list.tint().withAlpha(before_ * std::min(alpha, 1.f)));
    return true;
}

void CanvasGroup::leave(DrawList& list) { list.setTint(list.tint().withAlpha(before_)); }
