#pragma once

#include "Driver.h"
#include "base/Random.h"

// Presses buttons for a robot. It presses only buttons that a finger could reach now, and chooses among
// several at random.
class RobotFinger {
public:
    struct Habits {
        std::vector<std::string_view> overlooks;  // names of buttons that are never pressed at random
        std::string_view refuses;                 // if this button is chosen at random, nothing is pressed
    };
    RobotFinger(Engine& engine, Habits habits) : m_driver(engine), m_habits(std::move(habits)) {}

    // These functions return whether there was something to press.
    bool press(const SceneObject* object);
    bool clickButton(std::string_view name) { return press(m_driver.pressable(name)); }
    bool clickRandomButton(const std::vector<const SceneObject*>& buttons);
    // Presses a random button below the parent, or below the object at `path` there. If there is none, it
    // presses the object itself and returns false.
    bool randomClickChild(const SceneObject* parent, std::string_view path = {});

    Event<const SceneObject&> OnPress;  // sent before the button's click
    LooseRandom random;

private:
    Driver m_driver;  // only used to find buttons; it never makes a frame
    Habits m_habits;
};
