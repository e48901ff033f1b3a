#include "club_pages/FriendAsks.h"

#include "Engine.h"
#include "Feature.h"
#include "clubs/Clubs.h"
#include "friends/Friends.h"
#include "platform/DeviceServices.h"

using Result = FacebookManager::FBRequestResult;

FriendAsks::FriendAsks(Heart& game) : m_game(game) {
    auto& friends = *game.feature<Friends>();
    friends.OnChangeData.connect(this, &FriendAsks::removeAnswered);
    friends.OnFailure.connect(*this, [this] {
        if (!std::exchange(m_helped, {}).empty()) OnEnd();
    });
    facebook().OnRequestResult.connect(this, &FriendAsks::handleFBRequestResult);
}

FacebookManager& FriendAsks::facebook() const {
    return *m_game.engine.scene.shared<DeviceServices>().facebookManager;
}

bool FriendAsks::canHelp(const Clubs::Message& ask) const {
    const Friend* const who = m_game.feature<Friends>()->find(ask.player);
    return who && (ask.type == Clubs::MsgType::AskLife ? who->canSendLife : who->canSendLantern);
}

void FriendAsks::help(const Clubs::Message& ask) {
    m_helped.push_back(ask);
    auto& friends = *m_game.feature<Friends>();
    if (ask.type == Clubs::MsgType::AskLife)
        friends.RequestSendLives({ask.player});
    else
        friends.RequestSendLanterns({ask.player});
}

void FriendAsks::removeAnswered() {
    std::vector<Clubs::Message> answered;
    std::ranges::copy_if(
        m_helped, std::back_inserter(answered), [this](const auto& ask) { return !canHelp(ask); });
    if (answered.empty()) return;
    std::erase_if(m_helped, [this](const auto& ask) { return !canHelp(ask); });
    m_game.feature<Clubs::Clubs>()->RemoveMessages(answered, false);
    OnEnd();
}

void FriendAsks::help(const FacebookManager::FBRequestData& ask) {
    m_helpedThere.push_back(ask);
    if (ask.Action == FacebookManager::ASK_LIFE_ACTION)
        facebook().SendLife({ask.SenderId});
    else
        facebook().SendLanterns({ask.SenderId});
}

// Ends a friend's request when the social network reports that the player's gift was sent. The network
// reports the result of everything that he sends, so other reports are ignored.
void FriendAsks::handleFBRequestResult(Result result) {
    const bool life = result == Result::RR_SENDLIFE_SUCCESS || result == Result::RR_SENDLIFE_FAIL;
    const bool lantern =
        result == Result::RR_SEND_LANTERNS_SUCCESS || result == Result::RR_SEND_LANTERNS_FAIL;
    if (!life && !lantern) return;
    const auto ask = std::ranges::find(m_helpedThere,
        std::string(life ? FacebookManager::ASK_LIFE_ACTION : FacebookManager::ASK_LANTERN_ACTION),
        &FacebookManager::FBRequestData::Action);
    if (ask == m_helpedThere.end()) return;
    const FacebookManager::FBRequestData answered = *ask;
    m_helpedThere.erase(ask);
    if (result == Result::RR_SENDLIFE_SUCCESS || result == Result::RR_SEND_LANTERNS_SUCCESS)
        facebook().DeleteAppRequest({answered});
    OnEnd();
}
