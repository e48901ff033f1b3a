#pragma once

#include "Desk.h"
#include "model/PointerTools.h"

class Input;

// The tools: a button for each family of things, and the kinds of the chosen family.
class ThingsPanel : public Tracked {
public:
    ThingsPanel(const Desk& desk, PointerTools& tools);

    void takeUp(std::size_t family, std::size_t kind);
    void emptyHand();
    void keys(const Input& input);
    Event<> OnChange;  // another tool was chosen

private:
    void makeThings();
    void showHand();

    const Desk& m_desk;
    PointerTools& m_tools;
    std::vector<Ref<SceneObject>> m_buttons;  // by family
    std::vector<std::size_t> m_lastKinds;     // by family
    std::size_t m_family = 0, m_familyBefore = 0;
    int m_pins = 0;
};
