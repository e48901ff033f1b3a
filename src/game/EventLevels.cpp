#include "EventLevels.h"

#include "popups/OpenQuestion.h"

void EventLevels::endQuestion(
    SceneObject& popup, CoreGameType type, std::function<void()> over, std::function<bool()> needed) const {
    OpenQuestion::on(
        popup, [this, type, needed = std::move(needed)] { return count(type) && needed(); }, std::move(over));
}
