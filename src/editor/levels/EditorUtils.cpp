#include "levels/EditorUtils.h"

#include "ui/Image.h"

EditorUtils::EditorUtils(const Desk& desk) : m_desk(desk) {
    desk.press("MessagePopup/Panel/Close", *this, [this] { CloseMessagePopup(); });
    const auto closeQuestion = [this] { m_desk.part("ConfirmPopup").setActive(false); };
    desk.press("ConfirmPopup/Panel/No", *this, closeQuestion);
    desk.press("ConfirmPopup/Panel/Yes", *this, [this, closeQuestion] {
        closeQuestion();
        std::exchange(m_then, nullptr)();
    });
}

void EditorUtils::DisplayProgressBar(const std::string& title, const std::string& message, float part) {
    m_desk.part("ProgressPopup").setActive(true);
    m_desk.write("ProgressPopup/Panel/Title", title);
    m_desk.write("ProgressPopup/Panel/Text", message);
    SceneObject& bar = m_desk.part("ProgressPopup/Panel/Bar");
    bar.need("Done").setSize({bar.size().x * std::clamp(part, 0.f, 1.f), bar.size().y});
}

void EditorUtils::ClearProgressBar() { m_desk.part("ProgressPopup").setActive(false); }

void EditorUtils::ShowMessagePopup(const std::string& title, const std::string& message) {
    m_desk.part("MessagePopup").setActive(true);
    m_desk.write("MessagePopup/Panel/Title", title);
    m_desk.write("MessagePopup/Panel/Text", message);
}

void EditorUtils::ShowRefusal(const LevelsDb& levels, const std::string& message) {
    ShowMessagePopup("Error", levels.isFull() ? message + " Its disk is full." : message);
}

void EditorUtils::CloseMessagePopup() { m_desk.part("MessagePopup").setActive(false); }

void EditorUtils::AskToReplace(std::uint32_t pack) {
    Ask("Replace what players have?", "Somebody else has brought it, as by ./publish.", "Replace",
        [this, pack] { OnMayReplace(pack); });
}

void EditorUtils::Ask(const std::string& title, const std::string& message, const std::string& yes,
    std::function<void()> then) {
    m_then = std::move(then);
    m_desk.part("ConfirmPopup").setActive(true);
    m_desk.write("ConfirmPopup/Panel/Title", title);
    m_desk.write("ConfirmPopup/Panel/Text", message);
    m_desk.write("ConfirmPopup/Panel/Yes", yes);
}
