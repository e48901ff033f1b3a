#pragma once

#include "Desk.h"
#include "LevelsPack.h"

// Two boxes over the desk: how far something has come, and what went wrong.
class EditorUtils : public Tracked, public PublishingView {
public:
    explicit EditorUtils(const Desk& desk);

    void DisplayProgressBar(const std::string& title, const std::string& message, float part) override;
    void ClearProgressBar() override;
    void ShowMessagePopup(const std::string& title, const std::string& message) override;
    void CloseMessagePopup();

private:
    const Desk& m_desk;
};
