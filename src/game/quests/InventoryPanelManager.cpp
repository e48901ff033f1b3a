#include "quests/InventoryPanelManager.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "content/TemplatePicture.h"
#include "meta/MetaGame.h"
#include "popups/PopupsManager.h"
#include "quests/QuestsManager.h"
#include "ui/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

namespace {

// A thing is shown by one of these objects, which depends on its status: still to come, with the player,
// or used.
constexpr std::string_view holders[] = {"holderUnrecived", "holderRegular", "holderUsed"};
const SceneObject* showHolder(AssetManager& assets, const SceneObject& root, const Inventory::Shown& item) {
    SceneObject* holder = root.findBelow(holders[static_cast<std::size_t>(item.status)]);
    if (!holder) return nullptr;
    holder->setActive(true);
    const SceneObject* picture = holder->find("Picture");
    showPictureOf(assets, item.thing.ImageFile, picture ? picture : holder);
    return holder;
}

}  // namespace

InventoryPanelManager::InventoryPanelManager(Heart& game, QuestsManager& quests, SceneObject& holder)
    : m_game(game), m_questData(quests), m_ui(holder) {}

void InventoryPanelManager::show() {
    Inventory inventory(m_game.assetManager, m_game.whiteboard);
    if (inventory.hasNew()) {
        inventory.seen();
        m_game.SaveWhiteboardData();
    }
    if (std::exchange(m_filled, true) || !m_ui) return;
    const std::vector<Inventory::Shown> items = inventory.shown(m_questData);
    const bool any = !items.empty() && items.front().status != InventoryStatus::Unrecieved;
    SceneObject* view = m_ui->find(any ? "InventoryContent" : "InventoryEmpty");
    if (!view) return;
    view->setActive(true);
    if (any)
        for (const Inventory::Shown& item : items) addItemToInventoryPanel(*view, item);
    else if (SceneObject* page =
                 m_game.assetManager.instantiate("Assets/Bundles/Quest/Inventory/NothingYet", view))
        page->need<ClickButton>("PlayButton").OnClick.connect(*this, [this] { m_questData.playLevels(); });
}

void InventoryPanelManager::addItemToInventoryPanel(SceneObject& grid, const Inventory::Shown& item) {
    AssetManager& assets = m_game.assetManager;
    SceneObject* cell = assets.instantiate("Assets/Bundles/Quest/questStripes/InventoryHolder", &grid);
    if (!cell) return;
    cell->setName(item.thing.ItemName);
    showHolder(assets, *cell, item);
    if (SceneObject* name = cell->find("TextName"); name && item.status != InventoryStatus::Unrecieved) {
        name->setActive(true);
        name->need<Text>().setText(L::t(item.thing.Name));
    }
    if (auto* button = cell->get<ClickButton>())
        button->OnClick.connect(*this, [this, item] { handleImageClicked(item); });
}

void InventoryPanelManager::handleImageClicked(const Inventory::Shown& item) {
    if (item.status == InventoryStatus::Unrecieved)
        return m_game.popups.ShowFlyingMessage("Keep completing quests to find this item");
    const SceneObject* shown = m_info.ask(
        m_game.assetManager, "Assets/Bundles/Quest/questStripes/InventoryInfo", {{"ImageBgBlack"}});
    if (!shown) return;
    showHolder(m_game.assetManager, *shown, item);
    writePart(*shown, "TextHeader", L::t(item.thing.Name));
    writePart(*shown, "Text", L::t(item.thing.Description));
}
