#pragma once

#include "Desk.h"
#include "LevelsPack.h"

// Boxes over the editor's screen: a progress bar, an error message, and a question before
// something important.
class EditorUtils : public Tracked, public PublishingView {
public:
    explicit EditorUtils(const Desk& desk);

    void DisplayProgressBar(const std::string& title, const std::string& message, float part) override;
    void ClearProgressBar() override;
    void ShowMessagePopup(const std::string& title, const std::string& message) override;
    // Says what the database didn't take, and that its disk is full if that is why.
    void ShowRefusal(const LevelsDb& levels, const std::string& message);
    void CloseMessagePopup();
    void AskToReplace(std::uint32_t pack) override;
    Event<std::uint32_t> OnMayReplace;
    void Ask(const std::string& title, const std::string& message, const std::string& yes,
        std::function<void()> then);

private:
    const Desk& m_desk;
    std::function<void()> m_then;  // called after a yes
};
