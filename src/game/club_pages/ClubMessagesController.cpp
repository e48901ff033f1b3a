#include "club_pages/ClubMessagesController.h"

#include "Engine.h"
#include "club_pages/ClubCard.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "club_pages/PlainText.h"
#include "content/AssetManager.h"
#include "player/MonotonicTimer.h"
#include "text/Text.h"
#include "ui/ClickButton.h"
#include "ui/Countdown.h"
#include "ui/Image.h"
#include "ui/KeyBoardPluginComponent.h"
#include "ui/LocalizationManager.h"
#include "ui/LongList.h"
#include "ui/Parts.h"
#include "ui/ScrollView.h"
#include "ui/Text.h"

#include <map>

using Clubs::MsgType;
using Clubs::Roles;
using enum WhiteboardPredefinedId;

namespace {

// What a message looks like; what isn't named is not shown. Some say in a word what has happened.
struct Strip {
    MsgType type;
    std::string_view name, notice = {};
};
constexpr Strip strips[] = {
    {MsgType::Joined, "ClubUserJoinedMessage", "Just joined our club"},
    {MsgType::Left, "ClubUserJoinedMessage", "Just left our club"},
    {MsgType::PromotedCoLeader, "ClubUserJoinedMessage", "Just got promoted to Co-Leader"},
    {MsgType::PromotedLeader, "ClubUserJoinedMessage", "Just got promoted to Leader"},
    {MsgType::PromotedElder, "ClubUserJoinedMessage", "Just got promoted to Elder"},
    {MsgType::JoinRequest, "ClubUserRequestMessage"},
    {MsgType::DevContentUpdate, "ClubDevLeftMessage"},
};
const Strip* stripOf(MsgType type) {
    const auto found = std::ranges::find(strips, type, &Strip::type);
    return found == std::end(strips) ? nullptr : found;
}

// Letters of East Asia are twice as wide.
bool isLong(std::string_view text) {
    constexpr std::size_t lineOfABubble = 42;
    std::size_t width = 0;
    for (const char32_t c : toCodePoints(text)) width += c >= 0x2e80 ? 2 : 1;
    return width > lineOfABubble;
}

// A bubble is as wide as what stands in it.
void fillBubble(const SceneObject& row, const std::string& name, const std::string& said) {
    constexpr float least = 180, most = 860, rim = 72;
    writePart(row, "Name", name);
    writePart(row, "Text", said);
    SceneObject* const bubble = row.findBelow("BgMessage");
    float width = least;
    for (const char* part : {"Name", "Text"})
        if (const SceneObject* text = bubble->find(part); text->activeSelf())
            width = std::max(width, text->get<Text>()->preferredWidth() + rim);
    bubble->setSize({std::min(width, most), bubble->size().y});
}

}  // namespace

void ClubMessagesController::begin() {
    answer({{"ButtonSendMessage", [this] { send(); }}, {"AskButton", [this] { onAskClubClick(); }},
        {"JoinClubButton", [this] { manager().GetPopupController()->SwitchTab(ClubTab::club); }}});
    m_list = object().getBelow<LongList>();
    object().getBelow<KeyBoardPluginComponent>()->onEndEdit.connect(this, &ClubMessagesController::send);
    for (Event<>* change : {&clubs().OnChangeChat, &clubs().OnChangeState, &clubs().OnChangeClub})
        change->connect(*this, [this] { m_needUpdate = true; });
    clubs().RequestMyChat();
}

void ClubMessagesController::frame() {
    constexpr Seconds betweenLooks = 6;
    if (!m_list || !clubs().MyState()) return;
    setAskTimer();
    m_sinceAsked += scene().clock().frame();
    if (m_sinceAsked > betweenLooks && manager().GetPopupController()->currentTab() == ClubTab::messages) {
        m_sinceAsked = 0;
        clubs().RequestMyChat();
    }
    if (std::exchange(m_needUpdate, false)) UpdateContent();
}

std::vector<ClubMessagesController::Line> ClubMessagesController::lines() const {
    std::vector<Line> all;
    const bool answersRequests = clubs().MyRole() != Roles::Player && clubs().MyRole() != Roles::Delete;
    std::optional<std::size_t> news;  // only the latest
    if (const auto& chat = clubs().MyChat()) {
        for (std::size_t i = 0; i < chat->messages.size(); ++i)
            if (chat->messages[i].type == MsgType::DevContentUpdate) news = i;
        for (std::size_t i = 0; i < chat->messages.size(); ++i) {
            const Clubs::Message& message = chat->messages[i];
            const bool own = message.player == clubs().MyId();
            if (message.type == MsgType::Chat) {
                const bool tall = isLong(message.msg);
                all.push_back({own    ? tall ? "ClubUserRightMessageLong" : "ClubUserRightMessageV2"
                               : tall ? "ClubUserLeftMessageLong"
                                      : "ClubUserLeftMessageV2",
                    i});
            } else if (message.type == MsgType::AskLife) {
                all.push_back({own ? "ClubUserMYHelpMessage" : "ClubUserHelpMessage", i});
            } else if (const Strip* strip = stripOf(message.type)) {
                if (message.type == MsgType::DevContentUpdate && i != news) continue;
                if (message.type == MsgType::JoinRequest && !answersRequests) continue;
                all.push_back({strip->name, i});
            }
        }
    }
    for (const auto& line : clubs().SentLines())
        all.push_back({isLong(line.msg) ? "ClubUserSentMessageLong" : "ClubUserSentMessage", 0, line.id});
    return all;
}

// Who reads older lines keeps his place; who is at the end stays there.
void ClubMessagesController::UpdateContent() {
    constexpr float nearTheEnd = 0.02f;
    const bool inClub = clubs().isInClub();
    for (const char* part : {"PanelHolder", "Say", "Ask"}) showPart(object(), part, inClub);
    showPart(object(), "NoClub", !inClub);
    auto* const view = m_list->object().get<ScrollView>();
    const bool fits = view->content()->size().y <= view->viewport().size().y;
    const bool atTheEnd = m_toTheEnd || fits || view->normalisedPosition().y < nearTheEnd;
    const std::vector<Line> all = lines();
    m_toTheEnd &= all.empty();  // the chat is still to come
    std::vector<LongList::Look> rows;
    std::map<std::string_view, LongList::Look> looks;
    for (const Line& line : all) {
        LongList::Look& look = looks[line.strip];
        if (!look)
            look = game().assetManager.LoadCommonAsset(
                fmt::format("Assets/Bundles/popup/Club/stripes/{}", line.strip));
        rows.push_back(look);
    }
    m_list->fill = [this, all](const SceneObject& row, std::size_t place) { fill(row, all[place]); };
    m_list->OnPress.disconnectAll();
    m_list->OnPress.connect(*this,
        [this, all](std::size_t place, const std::string& button) { pressed(Line(all[place]), button); });
    m_list->show(std::move(rows));
    if (atTheEnd) view->setNormalisedPosition({0, 0});
    showPart(object(), "Empty", inClub && all.empty() && clubs().MyChat());
}

void ClubMessagesController::fill(const SceneObject& row, const Line& line) const {
    if (line.sent != 0) {
        const auto& sent = clubs().SentLines();
        const auto found = std::ranges::find(sent, line.sent, &Clubs::Clubs::SentLine::id);
        if (found == sent.end()) return;
        fillBubble(row, "", plainText(found->msg));
        for (const char* part : {"ButtonAgain", "ButtonForget"}) showPart(row, part, found->failed);
        return;
    }
    const auto& chat = clubs().MyChat();
    if (!chat || line.message >= chat->messages.size()) return;
    const Clubs::Message& message = chat->messages[line.message];
    const std::string name = plainText(message.name, 20);
    if (message.type == MsgType::Chat) return fillBubble(row, name, plainText(message.msg));
    writePart(row, "TextClubName", name);
    if (message.type == MsgType::AskLife) return fillAsk(row, line.message);
    if (const Strip* strip = stripOf(message.type); strip && !strip->notice.empty())
        writePart(row, "TextJoined", L::t(strip->notice));
    if (clubs().MyClub())
        ClubCard::SetClubIcon(game().assetManager, clubs().MyClub()->icon, row.findBelow("BadgeHolder"));
}

void ClubMessagesController::fillAsk(const SceneObject& row, std::size_t message) const {
    constexpr int all = 5;
    const int received = clubs().CountReceivedLives(message);
    writePart(row, "TextAmount", fillText("{0}/{1}", received, all));
    if (auto* bar = row.findBelow("ProgressBar"))
        bar->get<Image>()->setFillAmount(static_cast<float>(received) / all);
    showPart(row, "ButtonHelp", received < all && clubs().CanSendLife(message));
    showPart(row, "Helped", received < all && clubs().AlreadySentLife(message));
}

void ClubMessagesController::pressed(const Line& line, const std::string& button) {
    if (button == "ButtonAgain") return clubs().sendAgain(line.sent);
    if (button == "ButtonForget") return clubs().forget(line.sent);
    const auto& chat = clubs().MyChat();
    if (!chat || line.message >= chat->messages.size()) return;
    const Clubs::Message message = chat->messages[line.message];
    if (button == "ButtonHelp") manager().sendLife(message);
    if (button == "ButtonAccept" || button == "ButtonReject")
        manager().AcceptRejectPlayer(message.player, button == "ButtonAccept");
}

// ---- What the player says ----------------------------------------------------------------------------------------------

void ClubMessagesController::send() {
    auto& field = *object().getBelow<KeyBoardPluginComponent>();
    const std::string text(trim(field.GetText()));
    if (text.empty()) return;
    if (!manager().validateText(text))
        return game().popups.ShowFlyingMessage("Your message is inappropriate.");
    field.SetText("");
    m_toTheEnd = true;
    clubs().SendChatMessage(MsgType::Chat, text);
}

void ClubMessagesController::onAskClubClick() {
    if (!manager().hasRoomForLives())
        return game().popups.ShowFlyingMessage("You already have a full set of lives!");
    m_toTheEnd = true;
    manager().askForLives();
}

void ClubMessagesController::setAskTimer() const {
    const int ends = game().whiteboard.valueOf(ASK_LIFE_TIMEOUT);
    const bool waits = game().clock.getTotalSecondsNow() < ends;
    showPart(object(), "AskButton", !waits);
    showPart(object(), "AskButtonOff", waits);
    if (auto* time = object().findBelow("AskButtonOff")->getBelow<Countdown>()) time->setEnd(ends);
}
