#include "quests/InventoryAction.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "content/TemplatePicture.h"
#include "meta/MetaGame.h"
#include "popups/ButtonForwarder.h"
#include "quests/Inventory.h"
#include "render/Camera.h"
#include "render/Visuals.h"
#include "scenes/CinemaPlayer.h"
#include "ui/Text.h"
#include "widgets/LTAnimation.h"
#include "widgets/LocalizationManager.h"

void InventoryAction::initActionData() {
    if (std::exchange(m_initialised, true)) return;
    Inventory(game().assetManager, game().whiteboard).change(Cfg.ItemName, Cfg.Added);
}

void InventoryAction::doSkip() {
    initActionData();
    complete();
}

void InventoryAction::doWork() {
    initActionData();
    const CameraHandler* handler = island().camera();
    const Camera* camera = handler ? handler->object().get<Camera>() : nullptr;
    if (!camera) return complete();
    const glm::vec2 screen = m_player.scene().shared<Visuals>().screen;
    if (Cfg.Added)
        fly(Cfg.Position, camera->screenToWorld({screen / 2.f, 0}), [this] { showThing(); });
    else
        fly(camera->screenToWorld({0, 0, 0}), Cfg.Position, done());
}

void InventoryAction::fly(const glm::vec3& from, const glm::vec3& to, std::function<void()> then) {
    constexpr Seconds flight = 1;
    m_ui = game().assetManager.instantiate(
        "Assets/Bundles/Quest/Inventory/InventoryTrail_FX", &m_player.object());
    if (!m_ui) return then();
    m_ui->setPosition(from);
    moveTo(*m_ui, to, {.over = flight, .ease = Ease::inOutQuart});
    m_player.AddDelayedFunc(m_id, std::move(then), flight);
}

void InventoryAction::showThing() {
    if (m_ui) m_ui->destroy();
    const SceneObject* shown = openUI("Assets/Bundles/popup/GettingNewItemInventory");
    if (!shown) return complete();
    const InventoryData thing = Inventory(game().assetManager, game().whiteboard).find(Cfg.ItemName);
    showPictureOf(game().assetManager, thing.ImageFile, shown->find("Panel/ImageHolder"));
    for (Text* text : shown->getAllBelow<Text>()) text->setText(L::t(thing.Name));
    Seconds stays = 0;
    for (const LTAnimation* motion : shown->getAllBelow<LTAnimation>())
        if (motion->id == "IH") stays = std::max<Seconds>(stays, motion->delay + motion->duration);
    completeAfter(stays);
    if (auto* buttons = shown->get<ButtonForwarder>())  // a press ends the wait
        buttons->OnButtonClicked.connect(*this, [this](const std::string&) { complete(); });
}
