#pragma once

#include "clubs/ClubDocuments.h"
#include "clubs/ClubResults.h"
#include "scene/Asset.h"
#include "ui/IPopup.h"

#include <array>

class ClickButton;
class ClubsManager;
class Heart;
class HorizontalScrollPages;
class Sprite;
class Toggle;

// In the order in which they stand.
enum class ClubTab { lives, messages, friends, club, ranking };

// The popup of clubs: tabs side by side, each with its page, which is made when it is first seen. The club's own tab shows one page
// after another, by how the player stands and where he goes from there; he also comes back.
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
    void VisitClub(int id);  // any, once the server has told of it
    void BackToPreviousClubstate();

    void UpdateButtonClubIcon();  // the club's badge is on its tab
    // What is to be done there: how much, or "!"; nothing while it is empty.
    void showWaiting(ClubTab tab, const std::string& mark) const;
    [[nodiscard]] bool waits() const;
    void ActivateWaiting() { setWaiting(true); }
    void DeActivateWaiting() { setWaiting(false); }

private:
    enum ClubTabState {
        ClubNone,
        ClubNo,  // not open at the player's level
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
    [[nodiscard]] ClubTabState home() const;  // what fits how the player stands
    void ChangeClubState(ClubTabState state, std::optional<ClubTab> cameFrom = ClubTab::club);  // none: back
    [[nodiscard]] ClickButton* stepBack() const;  // on the page that is seen; none: it is the first one
    void seen(int tab);
    void layTabs() const;
    void handleClubsServerResult(const Clubs::ClubsServerResultEventArg& result);
    void setWaiting(bool waits) const;

    Heart& m_game;
    ClubsManager& m_manager;
    ClubTab m_tab{};
    ClubTabState m_clubState = ClubNone;
    std::vector<Step> m_statesStack;  // what lies behind the page that is shown
    int m_visited = Clubs::noClub;    // the one that is asked for
    Ref<SceneObject> m_page;          // of the club's tab
    Asset<Sprite> m_clublessIcon;     // on the tab, while there is no badge to show
    Ref<HorizontalScrollPages> m_scrollPages;
    std::vector<Ref<Toggle>> m_toggles;
};

// In the popup: says what is missing while nobody can be reached.
class ClubCheckInternetConnection : public Component {
protected:
    void frame() override;
};
