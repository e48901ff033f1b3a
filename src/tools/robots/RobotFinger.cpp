#include "RobotFinger.h"

#include "widgets/ClickButton.h"

bool RobotFinger::press(const SceneObject* object) {
    Presses& presses = m_driver.engine().presses;
    if (!object || !presses.on() || !m_driver.canPress(*object)) return false;
    OnPress(*object);
    presses.click(const_cast<SceneObject&>(*object));
    return true;
}

bool RobotFinger::clickRandomButton(const std::vector<const SceneObject*>& buttons) {
    if (buttons.empty()) return false;
    const SceneObject* const picked =
        buttons[static_cast<std::size_t>(random.range(0, static_cast<int>(buttons.size())))];
    if (buttons.size() == 1 || picked->name() != m_habits.refuses) press(picked);
    return true;
}

bool RobotFinger::randomClickChild(const SceneObject* parent, std::string_view path) {
    const SceneObject* const place = parent ? parent->find(path) : nullptr;
    if (!place) return false;
    std::vector<const SceneObject*> buttons;
    for (const ClickButton* button : place->getAllBelow<ClickButton>(SceneObject::Which::activeOnly)) {
        const SceneObject& object = button->object();
        if (button->interactable() &&
            std::ranges::find(m_habits.overlooks, object.name()) == m_habits.overlooks.end() &&
            m_driver.canPress(object))
            buttons.push_back(&object);
    }
    if (clickRandomButton(buttons)) return true;
    press(place);
    return false;
}
