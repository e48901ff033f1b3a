#include "ui/DropDown.h"

#include "scene/Scene.h"
#include "ui/Button.h"

void DropDown::wake() {
    if (Button* outside = m_list ? m_list->get<Button>() : nullptr)
        outside->OnClick.connect(this, &DropDown::close);
    close();
    show();
}

void DropDown::setNames(std::vector<std::string> names) {
    close();
    m_names = std::move(names);
    show();
}

void DropDown::chooseQuietly(int place) {
    m_chosen = place;
    show();
}

void DropDown::choose(int place) {
    close();
    if (place == m_chosen) return;
    chooseQuietly(place);
    OnChange(place);
}

void DropDown::show() {
    const auto place = static_cast<std::size_t>(m_chosen);
    if (m_shown) m_shown->setText(place < m_names.size() ? m_names[place] : "");
}

void DropDown::pointerClick(const PressEvent& press) {
    if (press.finger == Input::rightButton || !interactable()) return;
    if (isOpen())
        close();
    else
        open();
}

void DropDown::open() {
    if (!m_list || !m_rows || !m_row) return;
    while (!m_rows->children().empty()) m_rows->children().back()->destroy();
    for (int place = 0; const std::string& name : m_names) {
        SceneObject& row = scene().instantiate(*m_row, m_rows.get());
        row.setName(name);
        if (Text* text = row.getBelow<Text>()) {
            text->setText(name);
            if (place == m_chosen) text->setShownFlat(Colour());
        }
        if (SceneObject* mark = row.find("Chosen")) mark->setActive(place == m_chosen);
        if (Button* button = row.getBelow<Button>())
            button->OnClick.connect(*this, [this, place] { choose(place); });
        ++place;
    }
    m_list->setActive(true);
}

void DropDown::close() {
    if (m_list) m_list->setActive(false);
}

void DropDown::frame() {
    if (isOpen() && scene().shared<Input>().backWentDown()) close();
}
