#pragma once

#include "Desk.h"
#include "model/PointerTools.h"

class Input;

// What one draws with: a button for each family of things, and the hand with the kinds of the
// chosen one.
class ThingsPanel : public Tracked {
public:
    ThingsPanel(const Desk& desk, PointerTools& tools);

    void takeUp(std::size_t family, std::size_t kind);
    void emptyHand();
    void keys(const Input& input);
    Event<> OnChange;  // another tool is in the hand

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
