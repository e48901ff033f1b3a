#include "saved_games/WhiteboardSyncUIController.h"

#include "content/AssetManager.h"
#include "player/Whiteboard.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/LevelIds.h"
#include "text/Letters.h"
#include "text/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/KeyBoardPluginComponent.h"
#include "widgets/LocalizationManager.h"

#include <ctime>

using enum WhiteboardPredefinedId;
using enum WhiteboardSyncUIController::Decision;

namespace {

std::string timeText(std::int64_t localMilliseconds) {
    const std::time_t time = localMilliseconds / 1000;
    std::tm parts{};
    gmtime_r(&time, &parts);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d  %H:%M", &parts);
    return text;
}

}  // namespace

void WhiteboardSyncUIController::ShowUI(
    const Whiteboard& local, const Whiteboard& remote, std::function<void(Decision)> onConflictResolved) {
    if (m_ui) return;
    m_onConflictResolved = std::move(onConflictResolved);
    m_decision = m_confirmed = later;
    if (!open("Assets/Bundles/popup/Synchronization",
            {{"LoadGameBtn", [this] { showConfirmation(takeServerCopy); }},
                {"KeepCurrGameBtn", [this] { showConfirmation(keepLocalCopy); }},
                {"CloseBtn", [this] { goBack(); }},
                {"ButtonOK", [this] { m_onConflictResolved(m_confirmed = m_decision); }},
                {"ButtonBack", [this] { goBack(); }}}))
        return m_onConflictResolved(later);  // without the popup, the question is put off
    showCopy("Panel/Local/", local);
    showCopy("Panel/Remote/", remote);
    if (auto* field = getConfirmObj().find<KeyBoardPluginComponent>("Panel/Word")) {
        field->OnChange.connect(this, &WhiteboardSyncUIController::valueChangeCheck);
        field->OnDone.connect(this, &WhiteboardSyncUIController::enterPressedCallback);
    }
}

void WhiteboardSyncUIController::showCopy(const std::string& side, const Whiteboard& copy) const {
    setText(side + "LevelImg/LevelText", std::to_string(copy.valueOf(CURRENT_LEVEL)));
    setText(side + "CoinsImg/CoinsText", withThousands(copy.valueOf(COINS)));
    // When its last level began. To start the program isn't to play: this very question follows a start.
    const int played = std::max(copy.valueOf(LEVEL_START_TIME), copy.valueOf(VESPER_CAVERN_LEVEL_START_TIME));
    const Clock& clock = m_assetManager.scene().clock();
    setText(side + "PlayedText", played > 0 ? timeText(clock.toLocal(std::int64_t{played} * 1000)) : "-");
}

void WhiteboardSyncUIController::showConfirmation(Decision decision) {
    m_decision = decision;
    SceneObject& confirm = getConfirmObj();
    confirm.setActive(true);
    setText("Confirm/Panel/Text",
        L::t(decision == takeServerCopy ? "The game on this device will be replaced by the saved one."
                                        : "The saved game will be replaced by the one on this device."));
    setText("Confirm/Panel/HowTo", fillText(L::t("To go on, type {0}"), L::t("CONFIRM")));
    if (auto* field = confirm.find<KeyBoardPluginComponent>("Panel/Word")) {
        field->SetText("");
        field->ShowKeyboard();
    }
    valueChangeCheck("");
}

// Goes one step back, like the back key: from the field for the typed word to the choice between the copies,
// or from that choice out of the popup. Whoever leaves the popup is asked again later.
void WhiteboardSyncUIController::goBack() {
    m_confirmed = later;
    if (std::exchange(m_decision, later) == later) return m_onConflictResolved(later);
    getConfirmObj().setActive(false);
}

void WhiteboardSyncUIController::valueChangeCheck(const std::string& typed) {
    const std::string word = lowerCase(typed);
    if (auto* button = getConfirmObj().find<ClickButton>("Panel/ButtonOK"))
        button->setInteractable(word == lowerCase(L::t("CONFIRM")) || word == "confirm");
}

void WhiteboardSyncUIController::enterPressedCallback() {
    if (auto* button = getConfirmObj().find<ClickButton>("Panel/ButtonOK")) button->click();
}
