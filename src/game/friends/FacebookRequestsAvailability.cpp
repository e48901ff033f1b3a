#include "friends/FacebookRequestsAvailability.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "meta/Shelf.h"
#include "platform/DeviceServices.h"
#include "player/ids/DeviceIds.h"

using enum WhiteboardPredefinedId;

namespace {

// The levels from which on buttons appear on the island.
struct ButtonLevels {
    int connect = 0;
    static constexpr auto record() { return fields(field(&ButtonLevels::connect, "Facebook connect")); }
};

}  // namespace

FacebookRequestsAvailability::FacebookRequestsAvailability(Heart& game)
    : m_game(game),
      m_popup(game),
      m_loginButton(game.feature<Shelf>()->add(
          "Assets/Bundles/metagameui/ButtonConnect", 100, *this, [this] { m_popup.Show(); })) {
    m_level =
        balanceFrom<ButtonLevels>(game.assetManager.GetDynamicTextAsset("Assets/Bundles/ButtonsMetaUI.json"))
            .value_or(ButtonLevels())
            .connect;
    for (const auto id : {CURRENT_LEVEL, HIDE_GET_MORE_FRIENDS_BUTTON})
        game.whiteboard.GetData(id)->OnValueChange.connect(*this, [this](auto&&...) { update(); });
    auto& facebook = *game.engine.scene.shared<DeviceServices>().facebookManager;
    for (Event<const std::string&>* change : {&facebook.OnLogin, &facebook.OnLogout})
        change->connect(this, &FacebookRequestsAvailability::update);
    game.islandMoments.shown.connect(*this, [this](int) { update(); });
    update();
}

void FacebookRequestsAvailability::update() {
    const bool offers = m_game.engine.scene.shared<DeviceServices>().facebookManager->canLogin() &&
                        m_game.whiteboard.valueOf(CURRENT_LEVEL) >= m_level &&
                        m_game.whiteboard.valueOf(HIDE_GET_MORE_FRIENDS_BUTTON) == 0;
    if (offers)
        m_loginButton.show();
    else
        m_loginButton.hide();
}
