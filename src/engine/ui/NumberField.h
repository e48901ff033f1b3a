#pragma once

#include "ui/InputField.h"

#include <array>

// A whole number. A press chooses all of it, so that what is typed takes its place. The
// wheel changes it by one, and Escape brings back the number that was there. What is no
// number isn't kept.
class NumberField : public InputField, public HandlesWheel {
public:
    Event<int> OnNumber;   // when the writing ends with another number
    Event<> OnRightClick;  // with the mouse's other button
    int least = 0, most = 9999;

    [[nodiscard]] int number() const { return m_number; }
    void setNumber(int number);  // without an event
    void pointerClick(const PressEvent& press) override;
    // Changes the number only while it is written in; otherwise a list would change as it moves.
    void wheelTurns(float lines) override;

    // How its image looks: as a rule, for a 0, while it is written in, with no number in it, when
    // it is only to be read.
    enum Look : std::size_t { plain, nothing, used, wrong, kept };

    static constexpr auto record() {
        return fields(fieldsOf<InputField>(), field(&NumberField::least, "least"),
            field(&NumberField::most, "most"), field(&NumberField::m_number, "number"),
            field(&NumberField::m_looks, "looks"), field(&NumberField::m_faint, "faint"));
    }

protected:
    void wake() override;
    bool enter(DrawList& list) override;

private:
    [[nodiscard]] std::optional<int> written() const;
    [[nodiscard]] Look look() const;
    void ended();

    int m_number = 0;
    std::vector<Asset<Sprite>> m_looks;  // by Look; without any it always looks the same
    std::optional<Colour> m_faint;       // the text of a 0, and of what is only to be read
    std::optional<Look> m_shownLook;
};
