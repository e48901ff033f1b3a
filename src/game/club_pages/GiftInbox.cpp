#include "club_pages/GiftInbox.h"

#include "Engine.h"
#include "Feature.h"
#include "clubs/Clubs.h"
#include "clubs/DocumentText.h"
#include "platform/DeviceServices.h"
#include "player/Reasons.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/StoryIds.h"
#include "time/Date.h"

#include <chrono>

using Action = Clubs::ClubsServerResultEventArg::Action;

namespace {

std::string isoText(std::int64_t local, std::int64_t aheadOfUtc) {
    using namespace std::chrono;
    const sys_time<milliseconds> at{milliseconds(local)};
    const auto day = floor<days>(at);
    const year_month_day date(day);
    const hh_mm_ss time(at - day), ahead(milliseconds(std::abs(aheadOfUtc)));
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:03}{}{:02}:{:02}",
        static_cast<int>(date.year()), static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
        time.hours().count(), time.minutes().count(), time.seconds().count(), time.subseconds().count(),
        aheadOfUtc < 0 ? '-' : '+', ahead.hours().count(), ahead.minutes().count());
}

}  // namespace

using enum WhiteboardPredefinedId;
const GiftInbox::Kind GiftInbox::lives = {.good = LIVES,
    .product = "",
    .file = "LivesDataCollection.json",
    .taken = "LIVE_GIFTS_TAKEN",
    .message = Clubs::MsgType::SentLife,
    .accept = &Clubs::Clubs::AcceptLives,
    .accepted = Action::AcceptLife,
    .failed = Action::AcceptLifeFail,
    .request = FacebookManager::SEND_LIFE_ACTION,
    .fromScenes = QUEST_BONUS_LIVES_REWARD};
const GiftInbox::Kind GiftInbox::lanterns = {.good = LANTERNS,
    .product = "80",
    .file = "LanternsDataCollection.json",
    .taken = "LANTERN_GIFTS_TAKEN",
    .message = Clubs::MsgType::SentLantern,
    .accept = &Clubs::Clubs::AcceptLanterns,
    .accepted = Action::AcceptLanterns,
    .failed = Action::AcceptLanternsFail,
    .request = FacebookManager::SEND_LANTERNS_ACTION};

GiftInbox::GiftInbox(Heart& game, const Kind& kind)
    : m_game(game),
      m_kind(kind),
      m_clubs(*game.feature<Clubs::Clubs>()),
      m_taken(game.whiteboard.GetData(std::string(kind.taken))),
      m_lastCounted(m_taken->Value()) {
    const auto written =
        Clubs::documentFrom<std::vector<Gift>>(readTextFile(game.engine.writable / kind.file), kind.file);
    for (Gift gift : written.value_or(std::vector<Gift>())) {
        // The program may have been cut off while the player took this gift. It counts as taken if his state
        // was saved by then. Otherwise it is a gift again.
        if (counts(gift)) continue;
        gift.taking = 0;
        add(std::move(gift));
    }
    game.saved.connect(*this, [this] { m_lastCounted = m_taken->Value(); });
    if (kind.fromScenes)
        game.whiteboard.GetData(*kind.fromScenes)->OnValueChange.connect(*this, [this](auto&&...) {
            OnChange();
        });
    m_clubs.OnResult.connect(*this, [this](const Clubs::ClubsServerResultEventArg& result) {
        if (result.action != m_kind.accepted && result.action != m_kind.failed) return;
        m_sendStateRequest = false;
        settle();
        if (result.action == m_kind.accepted && hasNews()) takeIn();  // others have sent more meanwhile
    });
    auto& facebook = *game.engine.scene.shared<DeviceServices>().facebookManager;
    facebook.OnRequestRetrived.connect(this, &GiftInbox::takeInSocial);
    facebook.OnRequestResult.connect(*this, [this, &facebook](FacebookManager::FBRequestResult result) {
        const bool deleted = result == FacebookManager::FBRequestResult::RR_DELETE_SUCCESS;
        if (deleted && std::exchange(m_deletes, false)) facebook.RetrieveRequestsFromFB();
    });
}

// The oldest gift is taken first, whoever has sent it.
void GiftInbox::add(Gift gift) {
    const auto moment = [](const Gift& one) -> std::chrono::sys_time<std::chrono::milliseconds> {
        return readMoment(one.time).value_or(readDate(one.time).value_or(std::chrono::sys_seconds()));
    };
    m_gifts.insert(std::ranges::upper_bound(m_gifts, moment(gift), {}, moment), std::move(gift));
}

// A taken gift is removed from the file only once the player's state is saved: the device may be full.
bool GiftInbox::save() {
    std::erase_if(m_gifts, [this](const Gift& gift) { return counts(gift); });
    return replaceFile(m_game.engine.writable / m_kind.file, writeRecord(m_gifts, {.indent = 2}));
}

std::string GiftInbox::timeOf(const Clubs::Message& message) const {
    const std::int64_t local = m_game.engine.clock.toLocal(message.time);
    return isoText(local, local - message.time);
}

// Whether the gift came with this message. Compares points in time, since the text of a time changes with the
// player's time zone.
bool GiftInbox::isThat(const Gift& gift, const Clubs::Message& message) {
    return gift.playerId == message.player &&
           readMoment(gift.time) ==
               std::chrono::sys_time<std::chrono::milliseconds>(std::chrono::milliseconds(message.time));
}

bool GiftInbox::isKnown(const Clubs::Message& message) const {
    return std::ranges::any_of(m_gifts, [&](const Gift& gift) { return isThat(gift, message); });
}

// Whether the server has a gift that is new here, and for which there is room.
bool GiftInbox::hasNews() const {
    return m_gifts.size() < most && m_clubs.MyState() &&
           std::ranges::any_of(m_clubs.MyState()->messages, [this](const Clubs::Message& message) {
               return message.type == m_kind.message && !isKnown(message);
           });
}

void GiftInbox::takeIn() {
    m_asksNetwork = true;
    m_game.engine.scene.shared<DeviceServices>().facebookManager->RetrieveRequestsFromFB();
    if (m_sendStateRequest || !m_clubs.MyState()) return;
    settle();
    std::vector<Clubs::Message> sent;
    for (const Clubs::Message& message : m_clubs.MyState()->messages) {
        if (message.type != m_kind.message) continue;
        sent.push_back(message);
        if (!isKnown(message) && m_gifts.size() < most)
            add({.time = timeOf(message), .name = message.name, .playerId = message.player, .coming = true});
    }
    if (sent.empty() || !save()) return;  // the server keeps gifts that can't be saved here
    m_sendStateRequest = true;
    (m_clubs.*m_kind.accept)(sent);
}

// Marks gifts as arrived once the server no longer has them: they can't come a second time then.
void GiftInbox::settle() {
    if (!m_clubs.MyState()) return;
    const auto& messages = m_clubs.MyState()->messages;
    bool changed = false;
    for (Gift& gift : m_gifts) {
        const bool isThere = std::ranges::any_of(messages, [&](const Clubs::Message& message) {
            return message.type == m_kind.message && isThat(gift, message);
        });
        if (gift.type != From::Club || !gift.coming || isThere) continue;
        gift.coming = false;
        changed = true;
    }
    if (!changed) return;
    save();
    OnChange();
}

// Takes in gifts from the social network. They are saved here, then deleted there, and marked as arrived once
// the network no longer lists them.
void GiftInbox::takeInSocial() {
    auto& facebook = *m_game.engine.scene.shared<DeviceServices>().facebookManager;
    std::vector<FacebookManager::FBRequestData> sent;
    std::ranges::copy_if(facebook.requests(), std::back_inserter(sent),
        [this](const auto& one) { return one.Action == m_kind.request; });
    if (sent.empty() && std::ranges::count(m_gifts, From::FB, &Gift::type) == 0) return;
    const auto isListed = [&sent](const Gift& gift) {
        return std::ranges::count(sent, gift.request, &FacebookManager::FBRequestData::RequestId) > 0;
    };
    for (Gift& gift : m_gifts)
        if (gift.type == From::FB && !isListed(gift)) gift.coming = false;
    for (const auto& one : sent) {
        const bool isKnown = std::ranges::count(m_gifts, one.RequestId, &Gift::request) > 0;
        if (isKnown || m_gifts.size() >= most) continue;
        const auto* who = facebook.getFriendDataByID(one.SenderId);
        add({.type = From::FB,
            .time = one.timeCreated,
            .name = who ? who->name : "",
            .photo_url = who ? who->photo_url : "",
            .coming = true,
            .request = one.RequestId});
    }
    const bool written = save();
    OnChange();
    if (!std::exchange(m_asksNetwork, false) || sent.empty() || !written) return;
    m_deletes = true;
    facebook.DeleteAppRequest(sent);
}

std::vector<GiftInbox::Gift> GiftInbox::gifts() const {
    std::vector<Gift> here;
    std::ranges::copy_if(m_gifts, std::back_inserter(here), &GiftInbox::isHere);
    here.resize(here.size() + static_cast<std::size_t>(fromScenes()), {.type = From::Scene});
    return here;
}

// The number of gifts from scenes. It is at most 999, since each gift gets a row in a list, and a damaged
// state may hold any number.
int GiftInbox::fromScenes() const {
    constexpr int mostShown = 999;
    return m_kind.fromScenes ? std::clamp(m_game.whiteboard.valueOf(*m_kind.fromScenes), 0, mostShown) : 0;
}

int GiftInbox::take(std::size_t first, int atMost) {
    const int number = m_taken->Value() + 1;
    int count = 0;
    std::size_t place = 0;
    for (Gift& gift : m_gifts)
        if (isHere(gift) && place++ >= first && count < atMost) {
            gift.taking = number;
            ++count;
        }
    const int ofScenes = std::min(atMost - count, fromScenes());
    if (count + ofScenes == 0) return 0;
    if (count > 0 && !save()) {  // unsaved, they would be gifts again at the next start
        for (Gift& gift : m_gifts)
            if (gift.taking == number) gift.taking = 0;
        m_game.popups.ShowFlyingMessage("Can't save! Is the device full?");
        return 0;
    }
    {
        const OneSave together(m_game.purse);
        if (ofScenes > 0)
            m_game.purse.move(
                {{*m_kind.fromScenes, -ofScenes}, {m_kind.good, ofScenes}}, {Reasons::questReward});
        if (count > 0) {
            m_taken->SetValue(number);
            m_game.purse.move({{m_kind.good, count}},
                {.why = Reasons::friendsGift, .product = std::string(m_kind.product), .amount = count});
        }
        m_game.SaveWhiteboardData();
    }
    if (count > 0) save();
    OnChange();
    return count + ofScenes;
}

void GiftInbox::clear() {
    m_gifts.clear();
    save();
    OnChange();
}
