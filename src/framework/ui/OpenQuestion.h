#pragma once

#include "scene/ComponentType.h"

// On a popup that asks for something only while it makes sense: lives come back by themselves, flowers wake up, events end,
// and the popup may lie open for hours. Once `holds` says no, none of its buttons answers any more, so nothing is paid for
// nothing, and `over` says how it goes on. Behind another popup, as the shop, it waits until it is seen again.
class OpenQuestion : public Component {
public:
    static void on(SceneObject& popup, std::function<bool()> holds, std::function<void()> over);
    [[nodiscard]] bool isStale() const { return !m_holds(); }

protected:
    void frame() override;

private:
    std::function<bool()> m_holds;
    std::function<void()> m_over;
};
