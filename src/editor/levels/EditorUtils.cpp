#include "levels/EditorUtils.h"

#include "ui/Image.h"

EditorUtils::EditorUtils(const Desk& desk) : m_desk(desk) {
    desk.press("MessagePopup/Panel/Close", *this, [this] { CloseMessagePopup(); });
}

void EditorUtils::DisplayProgressBar(const std::string& title, const std::string& message, float part) {
    m_desk.part("ProgressPopup").setActive(true);
    m_desk.write("ProgressPopup/Panel/Title", title);
    m_desk.write("ProgressPopup/Panel/Text", message);
    SceneObject& bar = m_desk.part("ProgressPopup/Panel/Bar");
    bar.find("Done")->setSize({bar.size().x * std::clamp(part, 0.f, 1.f), bar.size().y});
}

void EditorUtils::ClearProgressBar() { m_desk.part("ProgressPopup").setActive(false); }

void EditorUtils::ShowMessagePopup(const std::string& title, const std::string& message) {
    m_desk.part("MessagePopup").setActive(true);
    m_desk.write("MessagePopup/Panel/Title", title);
    m_desk.write("MessagePopup/Panel/Text", message);
}

void EditorUtils::CloseMessagePopup() { m_desk.part("MessagePopup").setActive(false); }
