#pragma once

#include "ui/InputField.h"

#include <array>

// A field for a whole number. A press chooses all of it, so that typing replaces it. The wheel changes it
// by one, and Escape brings the old number back. When the text is no valid number, the old one stays, too.
class NumberField : public InputField, public HandlesWheel {
public:
    Event<int> OnNumber;   // when the writing ends and the number has changed
    Event<> OnRightClick;  // with the mouse's other button
    int least = 0, most = 9999;

    [[nodiscard]] int number() const { return m_number; }
    void setNumber(int number);  // without an event
    void pointerClick(const PressEvent& press) override;
    // The wheel only changes the number while the player writes in the field. Otherwise somebody who scrolls
    // a list would change it by accident.
    void wheelTurns(float lines) override;

    // How the field's image looks: normally, for a 0, while the player writes in it, with a text that is no
    // number, and when it can only be read.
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
    std::vector<Asset<Sprite>> m_looks;  // by Look; if empty, the image never changes
    std::optional<Colour> m_faint;       // colour of the text for a 0, and in fields that can only be read
    std::optional<Look> m_shownLook;
};
