/*
 * Leads the player from a chooser with both names to the entry screen for one of them; as long as
 * the seal has no name, the chooser is skipped. Whether the entry is closed or completed, end()
 * takes it down and reports through OnHide.
 */
#include "names/ChangeNamePopup.h"

#include "Feature.h"
#include "widgets/Parts.h"

void ChangeNamePopup::Show() {
    if (m_game.whiteboard.SealName.empty()) return insertName("UserNamePopup");
    const SceneObject* chooser = m_chooser.ask(m_game.assetManager, "Assets/Bundles/popup/CanvasChangeName",
        {{"CloseButton", [this] { OnHide(); }}, {"ButtonNameChar", [this] { insertName("UserNamePopup"); }},
            {"ButtonNamePet", [this] { insertName("SealNamePopup"); }}});
    if (!chooser) return;
    writePart(chooser->need("ButtonNameChar"), "Name", m_game.whiteboard.PlayerName);
    writePart(chooser->need("ButtonNamePet"), "Name", m_game.whiteboard.SealName);
}

void ChangeNamePopup::insertName(std::string_view character) {
    SceneObject* entry =
        m_entry.ask(m_game.assetManager, "Assets/Bundles/popup/CanvasInsertNameSettings", {});
    if (!entry) return;
    // The last argument says that the player comes from the settings, so OK starts disabled
    // although the old name is filled in.
    m_insertName = std::make_unique<InsertNamePopup>(m_game, *entry, std::string(character), true);
    m_insertName->OnCloseButton.connect(this, &ChangeNamePopup::end);
    m_insertName->OnInsertNameCompleteHandler.connect(this, &ChangeNamePopup::end);
}

void ChangeNamePopup::end() {
    m_entry.close();
    m_insertName.reset();
    OnHide();
}
