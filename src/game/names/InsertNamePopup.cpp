/*
 * Runs the screen on which a name is typed. The constructor joins the keyboard events and the
 * screen's buttons, sets title, length limit and old name, and then shows the keyboard. Typing
 * only switches the OK button on or off; finish() reads the name from the keyboard, stores it
 * through the table of names, saves it and tells the owner. The keyboard events are shared by the
 * scene, so the letters-only mode set here has to be taken back in the destructor.
 */
#include "names/InsertNamePopup.h"

#include "Engine.h"
#include "Feature.h"
#include "IslandMoments.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "popups/ButtonForwarder.h"
#include "text/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/KeyBoardPluginComponent.h"
#include "widgets/LocalizationManager.h"
#include "widgets/PlainText.h"

namespace {

// Name is matched with the key of the popup, and Text is looked up as a translation. A
// MaxCharacter of 0 leaves the keyboard's own limit alone.
struct TechnicalNotesActionData {
    std::string Name, Text;
    int MaxCharacter = 0;
    RECORD(TechnicalNotesActionData, Name, Text, MaxCharacter)
};

constexpr std::string_view hero = "UserNamePopup";
// Ties a popup's key to the whiteboard member, so that prefill() and finish() work on the same
// name.
struct Named {
    std::string_view key;
    std::string Whiteboard::*name;
    bool isShown;  // the old name is shown, to be changed
};
constexpr Named named[] = {{hero, &Whiteboard::PlayerName, true},
    {"SealNamePopup", &Whiteboard::SealName, true}, {"FlowerNamePopup", &Whiteboard::FlowerName, false}};

const Named* find(std::string_view key) {
    const auto found = std::ranges::find(named, key, &Named::key);
    return found == std::end(named) ? nullptr : found;
}

// Only judges what plainText() leaves of the name; finish() stores the text as it was typed.
bool isValidName(std::string_view name) { return !plainText(name).empty(); }

}  // namespace

InsertNamePopup::InsertNamePopup(
    Heart& game, SceneObject& ui, std::string character, bool openFromSettingsMenu)
    : m_game(game),
      m_keyboardEvents(game.engine.scene.shared<KeyBoardPluginComponentEvents>()),
      m_ui(ui),
      m_characterToSetItsName(std::move(character)),
      m_openFromSettingsMenu(openFromSettingsMenu) {
    m_keyboardEvents.OnlyLetters = true;
    m_keyboardEvents.keyBoardTextChanged.connect(this, &InsertNamePopup::handleTextChanged);
    m_keyboardEvents.keyBoardDonePressedEvent.connect(*this, [this] {
        if (ClickButton* ok = okButton()) ok->click();
    });
    // Has to be found before showTitle() and prefill(), which give it the limit and the old name.
    m_keyboard = ui.getBelow<KeyBoardPluginComponent>();
    if (auto* forwarder = ui.get<ButtonForwarder>())
        forwarder->OnButtonClicked.connect(this, &InsertNamePopup::handleButtonClicked);
    showTitle();
    prefill();
    if (m_keyboard) m_keyboard->ShowKeyboard();
}

// Mustn't use m_game, which may already be gone.
InsertNamePopup::~InsertNamePopup() { m_keyboardEvents.OnlyLetters = false; }

void InsertNamePopup::showTitle() {
    using Titles = std::vector<TechnicalNotesActionData>;
    const std::string text =
        m_game.assetManager.LoadFallbackBalanceAsset("Assets/Bundles/Quest/TechnicalNotesActionsData.json");
    // Data that can't be read counts as an empty list; the screen then keeps its title and limit.
    const Titles titles = balanceFrom<Titles>(text).value_or(Titles());
    const auto title = std::ranges::find(titles, m_characterToSetItsName, &TechnicalNotesActionData::Name);
    if (title == titles.end()) return;
    if (const SceneObject* place = m_ui->findBelow("TextTitle"))
        if (auto* shown = place->get<::Text>()) shown->setText(L::t(title->Text));
    if (m_keyboard && title->MaxCharacter > 0) m_keyboard->mostCharacters = title->MaxCharacter;
}

void InsertNamePopup::prefill() {
    const Named* what = find(m_characterToSetItsName);
    const std::string before = what && what->isShown ? m_game.whiteboard.*what->name : "";
    if (m_keyboard && !before.empty()) m_keyboard->SetText(before);
    // A player who comes from the settings wants to change the name. So the OK button can't be pressed before
    // he has typed something.
    handleTextChanged(m_openFromSettingsMenu ? "" : before);
}

ClickButton* InsertNamePopup::okButton() const {
    // Null if the screen is gone or has no such button, so callers check the result.
    const SceneObject* place = m_ui ? m_ui->findBelow("ButtonOK") : nullptr;
    return place ? place->get<ClickButton>() : nullptr;
}

void InsertNamePopup::handleTextChanged(const std::string& text) {
    if (ClickButton* ok = okButton()) ok->setInteractable(isValidName(text));
}

void InsertNamePopup::handleButtonClicked(const std::string& button) {
    if (m_keyboard) m_keyboard->HideKeyboard();
    if (button == "CloseButton")
        OnCloseButton();
    else if (button == "ButtonOK")
        finish();
}

void InsertNamePopup::finish() {
    const Named* what = find(m_characterToSetItsName);
    if (!what || !m_keyboard || !isValidName(m_keyboard->GetText())) return;
    m_game.whiteboard.*what->name = m_keyboard->GetText();
    m_game.SaveWhiteboardData();
    if (what->key == hero) m_game.islandMoments.playerRenamed();
    // Has to stay last: a listener may destroy this object, as ChangeNamePopup::end() does.
    OnInsertNameCompleteHandler();
}
