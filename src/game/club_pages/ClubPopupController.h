#pragma once

#include "clubs/ClubDocuments.h"
#include "clubs/ClubResults.h"
#include "popups/IPopup.h"
#include "scene/Asset.h"
#include "time/Routine.h"

#include <array>

class ClickButton;
class ClubsManager;
class Heart;
class HorizontalScrollPages;
class Sprite;
class Toggle;

// The tabs, from left to right.
enum class ClubTab { lives, messages, friends, club, ranking };

// The popup of clubs: tabs side by side, each with a page that is made when it is first seen. The club's own
// tab has several pages. Which of them is shown depends on whether the player has a club, and on where he
// goes from there. He can also go back.
class ClubPopupController : public IPopup {
public:
    explicit ClubPopupController(Heart& game, ClubsManager& manager);
    ~ClubPopupController() override { ClubPopupController::Hide(); }
    void Hide() override;
    void ShowMain(ClubTab tab);
    void SwitchTab(ClubTab tab);
    [[nodiscard]] ClubTab currentTab() const { return m_tab; }
    Event<> OnChangeTab;

    void ShowClub();  // the player's own, or the way to one
    void ShowSearchClub();
    void ShowCreateNewClub() { ChangeClubState(ClubCreate); }
    void ShowManageMyClub(const Clubs::Club& club);
    void ShowOtherClub(const Clubs::ClubDesc& club, ClubTab cameFrom = ClubTab::club);
    void VisitClub(int id);  // any club, once the server has told of it
    void BackToPreviousClubstate();

    void UpdateButtonClubIcon();  // shows the club's badge on the tab of the club
    // Marks a tab with what waits for the player there: a number or "!". An empty mark hides it.
    void showWaiting(ClubTab tab, const std::string& mark) const;
    [[nodiscard]] bool waits() const;
    void ActivateWaiting() { setWaiting(true); }
    void DeActivateWaiting() { setWaiting(false); }

private:
    enum ClubTabState {
        ClubNone,
        ClubNo,  // clubs aren't open yet at the player's level
        ClubHouse,
        ClubJoin,
        ClubSearch,
        ClubCreate,
        ClubPrivateShow,
        ClubPublicShow
    };
    // Where the player came from: a page of the club's tab, or another tab, which stays as he leaves it.
    struct Step {
        ClubTab tab;
        ClubTabState page;
    };
    [[nodiscard]] ClubTabState home() const;  // the first page, with a club or without one
    // Shows another page on the club's tab. `cameFrom` is the tab to which the player can go back from there.
    // It is empty if he is going back already.
    void ChangeClubState(ClubTabState state, std::optional<ClubTab> cameFrom = ClubTab::club);
    [[nodiscard]] ClickButton* stepBack() const;  // the page's button to go back; null: it has none
    void seen(int tab);
    [[nodiscard]] Routine keepTabsFitting() const;
    void layTabs() const;
    void handleClubsServerResult(const Clubs::ClubsServerResultEventArg& result);
    void setWaiting(bool waits) const;

    Heart& m_game;
    ClubsManager& m_manager;
    ClubTab m_tab{};
    ClubTabState m_clubState = ClubNone;
    std::vector<Step> m_statesStack;  // the way back from the page that is shown
    int m_visited = Clubs::noClub;    // the club that the player is about to see
    Ref<SceneObject> m_page;          // the page that the club's tab shows
    Asset<Sprite> m_clublessIcon;     // shown on the club's tab while there is no badge
    Ref<HorizontalScrollPages> m_scrollPages;
    std::vector<Ref<Toggle>> m_toggles;
};

// Says in the popup of clubs why nobody can be reached.
class ClubCheckInternetConnection : public Component {
protected:
    void frame() override;
};
