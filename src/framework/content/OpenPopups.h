#pragma once

#include "scene/SceneObject.h"

#include <algorithm>

// The names of the popups that are open: no template is shown twice at a time. `scene.shared<OpenPopups>()`.
class OpenPopups {
public:
    [[nodiscard]] bool IsOpenPopup(std::string_view name) const {
        return std::ranges::find(m_openedPopups, name) != m_openedPopups.end();
    }
    void add(std::string name) { m_openedPopups.push_back(std::move(name)); }
    void ClosePopup(const std::string& name, SceneObject& popup) {
        std::erase(m_openedPopups, name);
        popup.destroy();
    }
    void ClearOpenPopups() { m_openedPopups.clear(); }

private:
    std::vector<std::string> m_openedPopups;
};
