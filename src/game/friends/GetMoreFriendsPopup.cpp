#include "friends/GetMoreFriendsPopup.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "platform/DeviceServices.h"
#include "player/Reasons.h"
#include "player/ids/DeviceIds.h"
#include "widgets/Goods.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr int reward = 500;  // coins

}  // namespace

bool GetMoreFriendsPopup::Show() {
    const WhiteboardEntry settled = m_game.whiteboard.GetData(HIDE_GET_MORE_FRIENDS_BUTTON);
    if (settled->Value() != 0) return false;
    auto& facebook = *m_game.engine.scene.shared<DeviceServices>().facebookManager;
    const auto refuse = [this, settled] {
        settled->SetValue(1);
        m_game.SaveWhiteboardData();
    };
    const auto signIn = [this, &facebook] {
        facebook.OnLogin.connectOnce(this, &GetMoreFriendsPopup::payOnce);
        facebook.Login();
    };
    const SceneObject* const popup = m_popup.ask(m_game.assetManager, "Assets/Bundles/popup/GetMoreFriends",
        {{"ButtonClose"}, {"ButtonNoThanks", refuse}, {"ButtonRefillLives", signIn}});
    if (SceneObject* goods = popup ? popup->findBelow("Goods") : nullptr)
        Goods::show(m_game.assetManager, COINS, reward, *goods);
    return popup != nullptr;
}

void GetMoreFriendsPopup::payOnce() {
    const WhiteboardEntry settled = m_game.whiteboard.GetData(HIDE_GET_MORE_FRIENDS_BUTTON);
    if (settled->Value() != 0) return;
    const OneSave together(m_game.purse);
    settled->SetValue(1);
    m_game.purse.move({{COINS, reward}}, {Reasons::friendsInvited});
    Goods::fly(m_game.assetManager, {{COINS, reward}});
}
