#pragma once

#include "Driver.h"
#include "base/Random.h"

// Presses for a robot: only what a finger could reach now, and of several buttons any.
class RobotFinger {
public:
    struct Habits {
        std::vector<std::string_view> overlooks;  // buttons by their names
        std::string_view refuses;                 // when chance picks it among others, nothing is pressed
    };
    RobotFinger(Engine& engine, Habits habits) : m_driver(engine), m_habits(std::move(habits)) {}

    // Each says whether there was something to press.
    bool press(const SceneObject* object);
    bool clickButton(std::string_view name) { return press(m_driver.pressable(name)); }
    bool clickRandomButton(const std::vector<const SceneObject*>& buttons);
    // Presses a button below the parent, or below what lies there at the path. If there is none,
    // the place itself is pressed, which counts as nothing.
    bool randomClickChild(const SceneObject* parent, std::string_view path = {});

    Event<const SceneObject&> OnPress;  // before its click
    LooseRandom random;

private:
    Driver m_driver;  // as an eye: it never makes a frame
    Habits m_habits;
};
