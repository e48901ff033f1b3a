#pragma once

#include "leagues/Leaderboard.h"
#include "player/Chest.h"
#include "popups/OwnedPopup.h"

class Heart;
class ListedEvent;
struct LeagueRow;

// The popups around lists of players: what there is to win, and what a place has brought.
class LeaguePopups : public Tracked {
public:
    explicit LeaguePopups(Heart& game) : m_game(game) {}

    void announce(ListedEvent& league, bool closable);  // closable: the player knows the event already
    void congratulate(ListedEvent& league);             // the player has come into the list
    // Shows the prize for a place; -1: it isn't known. After taking it the player sees what has become of his
    // league, if he plays in one.
    void showPrize(const ListedEvent& league, int place, std::function<void(const Chest&)> take,
        const std::optional<LeagueStatus>& status);
    // What `showChest` shows: a chest that is the prize for a place in the list, and the template of its
    // screen. `showChest` returns null while an earlier chest is still open.
    struct Prize {
        std::string_view screen;
        Chest chest;
        int place = 0, look = 0;  // `look`: the number of one of the screen's chests
    };
    SceneObject* showChest(
        const Prize& prize, std::function<void(const Chest&)> take, std::function<void()> goOn = {});

    void explain(const LeagueRow& event);
    void OpenLeagueGuidePopup();        // all leagues, and which one is the player's
    void OpenLeagueIntroducingPopup();  // opens only once

    // The emblem of a league, and its name if there is a place for it.
    void showLeague(const SceneObject& holder, int league, std::string_view icon = bigIcon) const;
    static constexpr std::string_view bigIcon = "Assets/Bundles/popup/League/LeagueIconBig",
                                      smallIcon = "Assets/Bundles/popup/League/LeagueIconSmall";

private:
    SceneObject* openAnnouncement(
        ListedEvent& league, int reached, std::vector<OwnedPopup::ButtonAnswer> answers);
    void leadOn(ListedEvent& league, SceneObject& shown);
    void showPlacementReward(ListedEvent& league);
    void showLeagues(OwnedPopup& popup, std::string_view key);
    void OpenLeagueStatusPopup(const LeagueStatus& status);

    Heart& m_game;
    OwnedPopup m_announcement, m_reward, m_status, m_guide, m_leagues, m_introduction;
};
