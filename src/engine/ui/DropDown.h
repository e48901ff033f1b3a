#pragma once

#include "base/Event.h"
#include "scene/Template.h"
#include "ui/Control.h"
#include "ui/Text.h"

// Shows the chosen one of several names. A press opens the list of all names; the next press, wherever it is,
// closes it.
class DropDown : public Control, public HandlesClick {
public:
    Event<int> OnChange;  // by a finger or by code

    void setRow(Asset<Template> row) { m_row = std::move(row); }
    void setNames(std::vector<std::string> names);
    [[nodiscard]] const std::vector<std::string>& names() const { return m_names; }
    [[nodiscard]] int chosen() const { return m_chosen; }
    void choose(int place);
    void chooseQuietly(int place);

    void open();
    void close();
    [[nodiscard]] bool isOpen() const { return m_list && m_list->activeSelf(); }
    void pointerClick(const PressEvent& press) override;
    [[nodiscard]] bool takesClicks() const override { return interactable(); }

    static constexpr auto record() {
        return fields(fieldsOf<Control>(), field(&DropDown::m_shown, "shown"),
            field(&DropDown::m_list, "list"), field(&DropDown::m_rows, "rows"),
            field(&DropDown::m_row, "row"), field(&DropDown::m_names, "names"),
            field(&DropDown::m_chosen, "chosen"));
    }

protected:
    void wake() override;
    void disable() override { close(); }
    void frame() override;

private:
    void show();

    Ref<Text> m_shown;
    Ref<SceneObject> m_list;  // behind its rows lies a button over the whole screen, which closes it
    Ref<SceneObject> m_rows;  // where the rows lie
    Asset<Template> m_row;    // has a button, a text and, seen on the chosen one, a child `Chosen`
    std::vector<std::string> m_names;
    int m_chosen = 0;
};
