#include "club_pages/LivesInbox.h"

#include "Engine.h"
#include "Feature.h"
#include "clubs/Clubs.h"
#include "clubs/DocumentText.h"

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
        if (gift.coming && std::ranges::none_of(messages, [&](const Clubs::Message& message) {
                return message.type == MsgType::SentLife && message.player == gift.playerId &&
                       timeOf(message) == gift.time;
            }))
            gift.coming = false, changed = true;
    if (!changed) return;
    save();
    OnChange();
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
