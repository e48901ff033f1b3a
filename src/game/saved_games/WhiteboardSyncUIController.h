#pragma once

#include "popups/IPopup.h"

class Whiteboard;

// Shows the player's state on this device and the one on the server, and asks which of them holds.
// Since the other one is lost for good, the player confirms by typing a word.
class WhiteboardSyncUIController : public IPopup {
public:
    using IPopup::IPopup;
    enum class Decision { takeServerCopy, keepLocalCopy, later };

    void ShowUI(
        const Whiteboard& local, const Whiteboard& remote, std::function<void(Decision)> onConflictResolved);
    // The decision that the player has confirmed; `later` if there is none, or if he has gone back since.
    [[nodiscard]] Decision decision() const { return m_confirmed; }

private:
    void showCopy(const std::string& side, const Whiteboard& copy) const;
    void showConfirmation(Decision decision);
    void goBack();
    void valueChangeCheck(const std::string& typed);
    void enterPressedCallback();
    [[nodiscard]] SceneObject& getConfirmObj() const { return m_ui->need("Confirm"); }

    std::function<void(Decision)> m_onConflictResolved;
    Decision m_decision = Decision::later;  // the one that the player is asked to confirm
    Decision m_confirmed = Decision::later;
};
