#pragma once

#include "scene/ComponentType.h"

// For a popup whose question may lose its sense while it is open, perhaps for hours: lives come back by
// themselves, flowers wake up, events end. Once `holds` returns false, none of the popup's buttons answers
// any more, so that nobody pays for nothing, and `over` is called. While another popup covers this one, such
// as the shop, the call waits.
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
