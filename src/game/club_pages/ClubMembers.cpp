#include "club_pages/ClubMembers.h"

#include "Engine.h"
#include "Feature.h"
#include "clubs/Clubs.h"
#include "content/AssetManager.h"
#include "friends/PlayTogetherManager.h"
#include "text/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

#include <numeric>

namespace {

constexpr std::size_t mostLettersOfAName = 16;

void showChild(const SceneObject* holder, int number) {
    if (!holder) return;
    for (std::size_t i = 0; i < holder->children().size(); ++i)
        holder->child(i)->setActive(static_cast<int>(i) == number);
}

}  // namespace

std::string ClubMembers::parseActivityTime(std::int64_t activityTime, std::int64_t now) {
    constexpr std::int64_t hour = 3600, day = 24 * hour, month = 30 * day, year = 12 * month;
    struct Unit {
        std::int64_t seconds;
        const char *one, *many;
    };
    const std::int64_t elapsed = now - activityTime;
    const Unit unit = elapsed > year    ? Unit{year, "year", "years"}
                      : elapsed > month ? Unit{month, "month", "months"}
                      : elapsed > day   ? Unit{day, "day", "days"}
                      : elapsed > hour  ? Unit{hour, "hour", "hours"}
                                        : Unit{60, "minute", "minutes"};
    const std::int64_t count = std::max<std::int64_t>(elapsed, 0) / unit.seconds;
    const std::string word =
        LocalizationManager::instance->ParseTimeUnitsString(count, count == 1 ? unit.one : unit.many);
    return fillText(L::t("{0} {1} ago"), count, L::t(word));
}

ClubMembers::ClubMembers(Heart& game, LongList& list) : m_game(game), m_list(list) {
    list.fill = [this](const SceneObject& row, std::size_t place) { fill(row, place); };
    list.OnPress.connect(*this, [this](std::size_t place, const std::string& button) {
        const Clubs::Player member = m_players[place];
        if (button == "PGSIcon") return m_game.feature<PlayTogetherManager>()->ShowProfile(member.pgsId);
        OnChosen(member, place);
    });
}

bool ClubMembers::isOnGames(const Clubs::Player& member) const {
    return !member.pgsId.empty() && member.id != m_game.feature<Clubs::Clubs>()->MyId() &&
           m_game.feature<PlayTogetherManager>()->IsEnabled();
}

void ClubMembers::show(const Clubs::Club& club) {
    if (!m_list) return;
    m_players = club.players.value_or(std::vector<Clubs::Player>());
    std::ranges::stable_sort(m_players, std::greater(), &Clubs::Player::level);
    AssetManager& assets = m_game.assetManager;
    std::vector<LongList::Look> rows(
        m_players.size(), assets.LoadCommonAsset("Assets/Bundles/popup/Club/stripes/ClubUserNoImage"));
    const auto own = std::ranges::find(m_players, m_game.feature<Clubs::Clubs>()->MyId(), &Clubs::Player::id);
    const auto place = static_cast<std::size_t>(own - m_players.begin());
    if (own != m_players.end())
        rows[place] = assets.LoadCommonAsset("Assets/Bundles/popup/Club/stripes/ClubUserNoImageOwn");
    m_list->show(std::move(rows));
    if (own != m_players.end()) m_list->pin(place);
}

void ClubMembers::fill(const SceneObject& row, std::size_t place) const {
    const Clubs::Player& member = m_players[place];
    writePart(row, "TextPlaceNumber", std::to_string(place + 1));
    writePart(row, "TextClubName", personsName(member.name, mostLettersOfAName));
    const std::int64_t now = m_game.engine.clock.utcMilliseconds() / 1000;
    const bool isThere = now - member.activityTime < 60;
    writePart(row, "TextTimer", isThere ? L::t("Now") : parseActivityTime(member.activityTime, now));
    writePart(
        row, "TextHelpNumber", withThousands(std::accumulate(member.helps.begin(), member.helps.end(), 0)));
    writePart(row, "TextLevelNumber", std::to_string(member.level));
    writePart(row, "cupIcon", withThousands(member.cups));
    showPart(row, "cupIcon", member.cups > 0);
    showChild(row.findBelow("LeagueIconHolder"), member.league);
    showPart(row, "PGSIcon", isOnGames(member));
    showPart(row, "PGSIcon/PGSIcon", isFriend && isFriend(member));
    showPart(row, "TextLeader", member.role == Clubs::Roles::Leader);
    showPart(row, "TextCoLeader", member.role == Clubs::Roles::CoLeader);
    showPart(row, "TextElder", member.role == Clubs::Roles::Elder);
    if (auto* button = row.get<ClickButton>()) button->setInteractable(canBeChosen && canBeChosen(member));
}
