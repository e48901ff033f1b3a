#pragma once

#include "popups/OwnedPopup.h"
#include "quests/Inventory.h"

class Heart;
class QuestsManager;

// The page of the quest popup with what the player was given. It is filled when he first turns to it.
class InventoryPanelManager : public Tracked {
public:
    InventoryPanelManager(Heart& game, QuestsManager& quests, SceneObject& holder);
    void show();

private:
    void addItemToInventoryPanel(SceneObject& grid, const Inventory::Shown& item);
    void handleImageClicked(const Inventory::Shown& item);

    Heart& m_game;
    QuestsManager& m_questData;
    Ref<SceneObject> m_ui;
    OwnedPopup m_info;
    bool m_filled = false;
};
