#include "club_pages/LivesInbox.h"

#include "Engine.h"
#include "Feature.h"
#include "clubs/Clubs.h"
#include "clubs/DocumentText.h"
#include "platform/DeviceServices.h"

#include <chrono>

using Clubs::MsgType;
using Action = Clubs::ClubsServerResultEventArg::Action;

namespace {

constexpr const char* LIVESDATA_FILENAME = "LivesDataCollection.json";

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

LivesInbox::LivesInbox(Heart& game)
    : m_game(game),
      m_clubs(*game.feature<Clubs::Clubs>()),
      m_taken(game.whiteboard.GetData("LIVE_GIFTS_TAKEN")) {
    m_collectionLivesData = Clubs::documentFrom<std::vector<LiveData>>(
        readTextFile(game.engine.writable / LIVESDATA_FILENAME), LIVESDATA_FILENAME)
                                .value_or(std::vector<LiveData>());
    // Those of a taking that was cut off are lives by now, or still gifts.
    std::erase_if(m_collectionLivesData,
        [this](const LiveData& gift) { return gift.taking != 0 && gift.taking == m_taken->Value(); });
    for (LiveData& gift : m_collectionLivesData) gift.taking = 0;
    m_clubs.OnResult.connect(*this, [this](const Clubs::ClubsServerResultEventArg& result) {
        if (result.action != Action::AcceptLife && result.action != Action::AcceptLifeFail) return;
        m_sendStateRequest = false;
        settle();
    });
    auto& facebook = *game.engine.scene.shared<DeviceServices>().facebookManager;
    facebook.OnRequestRetrived.connect(this, &LivesInbox::takeInSocial);
    facebook.OnRequestResult.connect(*this, [&facebook](FacebookManager::FBRequestResult result) {
        if (result == FacebookManager::FBRequestResult::RR_DELETE_SUCCESS) facebook.RetrieveRequestsFromFB();
    });
}

void LivesInbox::save() const {
    replaceFile(
        m_game.engine.writable / LIVESDATA_FILENAME, writeRecord(m_collectionLivesData, {.indent = 2}));
}

std::string LivesInbox::timeOf(const Clubs::Message& message) const {
    const std::int64_t local = m_game.engine.clock.toLocal(message.time);
    return isoText(local, local - message.time);
}

void LivesInbox::takeIn() {
    m_asksNetwork = true;
    m_game.engine.scene.shared<DeviceServices>().facebookManager->RetrieveRequestsFromFB();
    if (m_sendStateRequest || !m_clubs.MyState()) return;
    settle();
    std::vector<Clubs::Message> sent;
    for (const Clubs::Message& message : m_clubs.MyState()->messages) {
        if (message.type != MsgType::SentLife) continue;
        sent.push_back(message);
        const std::string time = timeOf(message);
        const bool isKnown = std::ranges::any_of(m_collectionLivesData,
            [&](const LiveData& gift) { return gift.time == time && gift.playerId == message.player; });
        if (!isKnown && m_collectionLivesData.size() < most)
            m_collectionLivesData.push_back(
                {.time = time, .name = message.name, .playerId = message.player, .coming = true});
    }
    if (sent.empty()) return;
    save();
    m_sendStateRequest = true;
    m_clubs.AcceptLives(sent);
}

// What the server no longer has is here for good.
void LivesInbox::settle() {
    if (!m_clubs.MyState()) return;
    const auto& messages = m_clubs.MyState()->messages;
    bool changed = false;
    for (LiveData& gift : m_collectionLivesData)
        if (gift.type == LiveType::Club && gift.coming &&
            std::ranges::none_of(messages, [&](const Clubs::Message& message) {
                return message.type == MsgType::SentLife && message.player == gift.playerId &&
                       timeOf(message) == gift.time;
            }))
            gift.coming = false, changed = true;
    if (!changed) return;
    save();
    OnChange();
}

// Those on the social network go the same way: written down, deleted there, and here once they are no longer listed.
void LivesInbox::takeInSocial() {
    auto& facebook = *m_game.engine.scene.shared<DeviceServices>().facebookManager;
    std::vector<FacebookManager::FBRequestData> sent;
    std::ranges::copy_if(facebook.requests(), std::back_inserter(sent),
        [](const auto& one) { return one.Action == FacebookManager::SEND_LIFE_ACTION; });
    const auto isListed = [&sent](const LiveData& gift) {
        return std::ranges::count(sent, gift.request, &FacebookManager::FBRequestData::RequestId) > 0;
    };
    for (LiveData& gift : m_collectionLivesData)
        if (gift.type == LiveType::FB && !isListed(gift)) gift.coming = false;
    for (const auto& one : sent) {
        const bool isKnown = std::ranges::count(m_collectionLivesData, one.RequestId, &LiveData::request) > 0;
        if (isKnown || m_collectionLivesData.size() >= most) continue;
        const auto* who = facebook.getFriendDataByID(one.SenderId);
        m_collectionLivesData.push_back({.type = LiveType::FB,
            .time = one.timeCreated,
            .name = who ? who->name : "",
            .photo_url = who ? who->photo_url : "",
            .coming = true,
            .request = one.RequestId});
    }
    save();
    OnChange();
    if (std::exchange(m_asksNetwork, false) && !sent.empty()) facebook.DeleteAppRequest(sent);
}

std::vector<LivesInbox::LiveData> LivesInbox::gifts() const {
    std::vector<LiveData> here;
    std::ranges::copy_if(
        m_collectionLivesData, std::back_inserter(here), [](const LiveData& gift) { return !gift.coming; });
    return here;
}

int LivesInbox::take(std::size_t first, int atMost) {
    const int number = m_taken->Value() + 1;
    int count = 0;
    std::size_t place = 0;
    for (LiveData& gift : m_collectionLivesData)
        if (!gift.coming && place++ >= first && count < atMost) gift.taking = number, ++count;
    if (count == 0) return 0;
    save();
    {
        const OneSave together(m_game.purse);
        m_taken->SetValue(number);
        m_game.purse.move({{WhiteboardPredefinedId::LIVES, count}},
            {.action = ActionId::Receive, .source = MovementSource::LiveGift, .amount = count});
        m_game.SaveWhiteboardData();
    }
    std::erase_if(m_collectionLivesData, [number](const LiveData& gift) { return gift.taking == number; });
    save();
    OnChange();
    return count;
}
