#include "ui/PopupsManager.h"

#include "Engine.h"
#include "app/Game.h"
#include "content/AssetManager.h"
#include "meta/CanvasSetup.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

// There is no shop yet, so this says where else gold comes from.
void PopupsManager::OpenBankPopup() { ShowFlyingMessage("Not enough coins yet. Win levels to earn more!"); }

void PopupsManager::ShowFlyingMessage(std::string_view text) {
    constexpr std::string_view name = "GenericMessage";
    Game* const game = Game::instance;
    if (!game) return;
    game->assetManager.DestroyAsset(game->engine.scene.find(name));
    SceneObject* message = game->assetManager.instantiate(CLUB_FLYING_MESSAGE);
    if (!message) return;
    message->setName(std::string(name));
    SetCanvasProperties(*message);
    if (Text* shown = message->getBelow<Text>()) shown->setText(L::t(text));
}
