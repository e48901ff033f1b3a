#include "lanterns/VesperCavernLanternsController.h"

#include "Engine.h"
#include "club_pages/ClubsManager.h"
#include "club_pages/FriendRow.h"
#include "content/AssetManager.h"
#include "events/GameEventsManager.h"
#include "friends/FriendPictures.h"
#include "friends/Friends.h"
#include "friends/FriendsManager.h"
#include "friends/PlayTogetherManager.h"
#include "lanterns/Lanterns.h"
#include "platform/DeviceServices.h"
#include "player/LivesGenerator.h"
#include "player/MonotonicTimer.h"
#include "player/PurchaseManager.h"
#include "player/Reasons.h"
#include "player/ids/ChallengeIds.h"
#include "popups/ExitScreen.h"
#include "ui/Button.h"
#include "ui/Toggle.h"
#include "widgets/ClickButton.h"
#include "widgets/Countdown.h"
#include "widgets/LongList.h"
#include "widgets/Parts.h"

using enum WhiteboardPredefinedId;

Lanterns& VesperCavernLanternsController::lanterns() const { return *game().feature<Lanterns>(); }

void VesperCavernLanternsController::begin() {
    const auto say = [this](const char* text) {
        return [this, text] { game().popups.ShowFlyingMessage(text); };
    };
    const auto askTheClub = [this] { askClub(); };
    answer({{"ButtonRefill", [this] { handleRefillLanternsClicked(); }}, {"AskButton", askTheClub},
        {"AskButtonQuiet", askTheClub}, {"AskButtonOff", say("You can request new lanterns every 4 hours")},
        {"ButtonFriends", [this] { loadSpecialMode(); }},
        {"FriendsButtonOff",
            say("You already asked all of your friends for lanterns today. Come back tomorrow!")},
        {"ButtonFacebookConnect", [this] { connect(false); }}, {"PGSButton", [this] { connect(true); }},
        {"ButtonBack", [this] { closePopup(); }}, {"ButtonAskFriends", [this] { ask(); }}});
    object().need<ExitScreen>().stepBack = [this] {
        return m_specialMode ? &object().need<ClickButton>("ButtonBack") : nullptr;
    };
    m_gifts = object().need<LongList>("Gifts");
    m_gifts->fill = [this](const SceneObject& row, std::size_t place) {
        const auto gifts = lanterns().inbox().gifts();
        if (place < gifts.size()) fillSender(game(), row, senderOf(gifts[place]));
    };
    m_gifts->OnPress.connect(
        *this, [this](std::size_t place, const std::string&) { handleAcceptLantern(place); });
    m_friends = object().need<LongList>("Friends");
    m_friends->fill = [this](const SceneObject& row, std::size_t place) {
        const Friend& one = m_currentFriendList[place];
        fillFriend(game(), row, one, place);
        showPart(row, "cupIcon", false);
        showPart(row, "Chosen", !m_leftOut.contains(one.playerId));
    };
    m_friends->OnPress.connect(*this, [this](std::size_t place, const std::string& button) {
        if (pressedProfile(game(), m_currentFriendList[place], button)) return;
        const int id = m_currentFriendList[place].playerId;
        if (m_leftOut.erase(id) == 0) m_leftOut.insert(id);
        showChoice();
    });
    object().need<Toggle>("CheckPoint").OnChange.connect(*this, [this](bool all) {
        m_leftOut.clear();
        if (!all)
            for (const Friend& one : m_currentFriendList) m_leftOut.insert(one.playerId);
        showChoice();
    });
    listen();
    lanterns().inbox().takeIn();
    clubs().RequestMyChat();
    game().feature<FriendsManager>()->requestFriendsData();
}

void VesperCavernLanternsController::listen() {
    const auto update = [this](auto&&...) { m_needUpdate = true; };
    game().whiteboard.GetData(LANTERNS)->OnValueChange.connect(*this, update);
    lanterns().inbox().OnChange.connect(*this, update);
    lanterns().OnAnswered.connect(this, &VesperCavernLanternsController::finished);
    clubs().OnChangeState.connect(*this, [this] {
        m_needUpdate = true;
        lanterns().inbox().takeIn();
    });
    auto& friends = *game().feature<Friends>();
    friends.OnChangeData.connect(this, &VesperCavernLanternsController::finished);
    friends.OnFailure.connect(*this, [this] {
        finished();
        game().popups.ShowFlyingMessage("This didn't work. Please try again.");
    });
    auto& facebook = *scene().shared<DeviceServices>().facebookManager;
    for (Event<const std::string&>* answered : {&facebook.OnLogin, &facebook.OnLoginFail})
        answered->connect(this, &VesperCavernLanternsController::finished);
    auto& games = *game().feature<PlayTogetherManager>();
    for (Event<>* change :
        {&games.OnFriendsChange, &games.PGSConnectionResult, &games.PGSConnectionDeniedResult})
        change->connect(this, &VesperCavernLanternsController::finished);
    game().feature<FriendPictures>()->OnArrive.connect(*this, [this] {
        m_gifts->refresh();
        m_friends->refresh();
    });
}

void VesperCavernLanternsController::frame() {
    constexpr Seconds betweenFriends = 3, betweenStates = 10;
    if (!m_gifts) return;
    m_startTime += scene().clock().frame();
    m_chatUpdateTime += scene().clock().frame();
    if (m_startTime > betweenFriends) {
        m_startTime = 0;
        m_needUpdate = true;  // some buttons are shown only for a time
        game().feature<FriendsManager>()->requestFriendsData();
    }
    if (m_chatUpdateTime > betweenStates) {
        m_chatUpdateTime = 0;
        clubs().RequestMyState();
    }
    if (!std::exchange(m_needUpdate, false)) return;
    showPart(object(), "Lanterns", !m_specialMode);
    showPart(object(), "Friends", m_specialMode);
    if (m_specialMode) return showFriends();
    showLanterns();
    UpdateContent();
    showButtons();
}

void VesperCavernLanternsController::setWaiting(bool waits) const {
    showPart(object(), "ButtonLoading", waits);
}

// Called whenever a request has ended, well or not.
void VesperCavernLanternsController::finished() {
    setWaiting(false);
    m_needUpdate = true;
}

// ---- Gifts, and what lights lanterns without them -----------------------------------------------

void VesperCavernLanternsController::showLanterns() const {
    const int lit = game().feature<LanternsGenerator>()->count();
    const SceneObject& row = object().need("Row");
    for (std::size_t i = 0; i < row.children().size(); ++i)
        showPart(*row.child(i), "Lit", static_cast<int>(i) < lit);
    for (const char* part : {"Awake", "TextGift"}) showPart(object(), part, lit > 0);
    for (const char* part : {"Asleep", "TextNoLight", "TextOut"}) showPart(object(), part, lit == 0);
}

void VesperCavernLanternsController::UpdateContent() const {
    const std::size_t gifts = lanterns().inbox().gifts().size();
    const auto strip = [this](const char* look) {
        return game().assetManager.LoadCommonAsset(
            fmt::format("Assets/Bundles/popup/VesperCavern/vesperCavernStripes/{}", look));
    };
    std::vector<LongList::Look> rows(gifts, strip("ClubUserSendLivesVesperCavern"));
    if (gifts > 0) rows.front() = strip("ClubUserSendLivesVesperCavernFirst");
    m_gifts->show(std::move(rows));
    showPart(object(), "NoGifts", gifts == 0);
}

void VesperCavernLanternsController::showButtons() const {
    constexpr int leastTimeForRefill = 15 * 60;  // no refill is sold in the event's last 15 minutes
    const SceneObject& buttons = object().need("Buttons");
    const bool inClub = clubs().isInClub(), noGifts = lanterns().inbox().gifts().empty();
    const int nextAsk = lanterns().nextAskClub();
    const bool canAsk = game().clock.getTotalSecondsNow() >= nextAsk;
    const auto& friends = game().feature<Friends>()->MyFriends();
    const bool canAskFriends = std::ranges::any_of(friends, &Friend::canAskLantern);
    const auto& services = scene().shared<DeviceServices>();
    const auto& games = *game().feature<PlayTogetherManager>();
    const GameEvent& cavern = game().feature<GameEventsManager>()->getGameEvent(EventType::VESPER_CAVERN);
    const bool canRefill =
        !game().feature<LanternsGenerator>()->isFull() && cavern.secondsToFinish() > leastTimeForRefill;
    const bool canConnect = services.facebookManager->canLogin();
    const bool isRoom = !canRefill || !canConnect || friends.empty();  // whether one more button fits in
    const std::pair<const char*, bool> shown[] = {{"AskButton", inClub && canAsk && noGifts},
        {"AskButtonQuiet", inClub && canAsk && !noGifts}, {"AskButtonOff", inClub && !canAsk},
        {"ButtonJoinClub", !inClub && manager().isClubAvailable()}, {"ButtonFriends", canAskFriends},
        {"FriendsButtonOff", !canAskFriends && !friends.empty()}, {"ButtonFacebookConnect", canConnect},
        {"PGSButton", games.available() && !games.IsEnabled() && isRoom}, {"ButtonRefill", canRefill}};
    for (const auto& [button, isThere] : shown) showPart(buttons, button, isThere);
    buttons.need<Countdown>("AskButtonOff").setEnd(nextAsk);
    buttons.need<Countdown>("FriendsButtonOff").setEnd(game().clock.midnight());
}

void VesperCavernLanternsController::handleAcceptLantern(std::size_t place) {
    if (game().feature<LanternsGenerator>()->isFull())
        return game().popups.ShowFlyingMessage("Your lanterns are full");
    lanterns().inbox().take(place, 1);
}

void VesperCavernLanternsController::handleRefillLanternsClicked() {
    if (!game().feature<PurchaseManager>()->Refill(PurchaseItem::REFILL_LANTERNS,
            game().feature<LanternsGenerator>()->GetLanternsRefillAmount(), Reasons::lanterns))
        game().popups.OpenBankPopup({ShopWindowTrigger::OutOfGold, PlayerLocation::VesperCavern});
}

void VesperCavernLanternsController::askClub() {
    setWaiting(true);
    lanterns().askClub();
}

void VesperCavernLanternsController::connect(bool toGames) {
    game().ConnectionChecker_.RunIfConnectedToTheInternet(
        [this, life = lifeToken(), toGames](bool connected) {
            if (!connected || !life.alive()) return;
            setWaiting(true);
            if (toGames)
                game().feature<PlayTogetherManager>()->connect();
            else
                scene().shared<DeviceServices>().facebookManager->Login();
        },
        CONNECTION_LOST_POPUP_BUNDLES, true);
}

// ---- Whom to ask --------------------------------------------------------------------------------

void VesperCavernLanternsController::loadSpecialMode() {
    m_leftOut.clear();
    m_specialMode = m_needUpdate = true;
}

// Once everybody is asked there is nothing to choose any more.
void VesperCavernLanternsController::showFriends() {
    m_currentFriendList.clear();
    std::ranges::copy_if(game().feature<Friends>()->MyFriends(), std::back_inserter(m_currentFriendList),
        &Friend::canAskLantern);
    if (m_currentFriendList.empty()) return closePopup();
    m_friends->show(m_currentFriendList.size());
    showChoice();
}

void VesperCavernLanternsController::showChoice() const {
    const auto isLeftOut = [this](const Friend& one) { return m_leftOut.contains(one.playerId); };
    object().need<Toggle>("CheckPoint").setOnQuietly(std::ranges::none_of(m_currentFriendList, isLeftOut));
    object()
        .need<Button>("ButtonAskFriends")
        .setInteractable(!std::ranges::all_of(m_currentFriendList, isLeftOut));
    m_friends->refresh();
}

void VesperCavernLanternsController::ask() {
    std::vector<int> ids;
    for (const Friend& one : m_currentFriendList)
        if (!m_leftOut.contains(one.playerId)) ids.push_back(one.playerId);
    if (ids.empty()) return;
    setWaiting(true);
    m_leftOut.clear();  // the next time, all friends who can still be asked are chosen again
    game().feature<Friends>()->RequestAskLanterns(std::move(ids));
}
