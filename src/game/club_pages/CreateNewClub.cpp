#include "club_pages/CreateNewClub.h"

#include "Feature.h"
#include "club_pages/ClubCard.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "player/MonotonicTimer.h"
#include "text/Text.h"
#include "widgets/HorizontalScrollPages.h"
#include "widgets/KeyBoardPluginComponent.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

#include <random>

KeyBoardPluginComponent& CreateNewClub::field(std::string_view name) const {
    return object().need<KeyBoardPluginComponent>(name);
}

void CreateNewClub::begin() {
    answer({{"ButtonBrowse", [this] { chooseIcon(); }},
        {"ButtonArrowLeft2", [this] { setLevel(m_club.minLevel - 1); }},
        {"ButtonArrowRight2", [this] { setLevel(m_club.minLevel + 1); }},
        {"ButtonArrowLeft", [this] { setPrivate(!m_club.privat); }},
        {"ButtonArrowRight", [this] { setPrivate(!m_club.privat); }},
        {"ButtonBack", [this] { manager().GetPopupController()->BackToPreviousClubstate(); }},
        {"ButtonCreate", [this] { finish(); }}, {"ButtonAlpply", [this] { finish(); }}});
    KeyBoardPluginComponent& level = field("LevelHolder");
    level.accepts = [](char32_t c) { return c >= U'0' && c <= U'9'; };
    level.pressChoosesAll = true;
    level.OnEnd.connect(*this, [this](const std::string& typed) {
        setLevel(typed.empty() ? 0 : numberFrom<int>(typed).value_or(game().levels.GetMaxLevelID()));
    });
    clubs().OnChangeClub.connect(*this, [this] {
        if (!m_isMine && clubs().MyClub())
            manager().ShowClub();  // otherwise the player could found another club in its place
    });
    writePart(object(), "TextCounter", withThousands(manager().GetClubCost()));
    const std::vector<std::string> icons = ClubCard::badges(game().assetManager);
    std::minstd_rand draws(static_cast<unsigned>(game().clock.getTotalSecondsNow()));
    if (!icons.empty()) setIcon(icons[draws() % icons.size()]);
    setLevel(manager().getMinLevel());
    field("BgName").awaitTyping();
}

void CreateNewClub::setMyClub(const Clubs::Club& club) {
    m_isMine = true;
    field("BgName").HideKeyboard();  // the club has a name already, which isn't to be changed by accident
    field("BgName").SetText(plainText(club.name));
    field("BgDescription").SetText(plainText(club.description));
    setPrivate(club.privat != 0);
    setLevel(club.minLevel);
    setIcon(club.icon);
    showPart(object(), "ButtonCreate", false);
    showPart(object(), "ButtonAlpply");
}

void CreateNewClub::setLevel(int level) {
    const int least = manager().getMinLevel();
    m_club.minLevel = std::clamp(level, least, std::max(least, game().levels.GetMaxLevelID()));
    field("LevelHolder").SetText(std::to_string(m_club.minLevel));
}

void CreateNewClub::setPrivate(bool isPrivate) {
    m_club.privat = isPrivate;
    showPart(object(), "TextInvite", isPrivate);
    showPart(object(), "TextPublic", !isPrivate);
}

void CreateNewClub::setIcon(const std::string& icon) {
    m_club.icon = icon;
    ClubCard::SetClubIcon(game().assetManager, icon, object().findBelow("BadgeHolder"));
}

void CreateNewClub::chooseIcon() {
    std::vector<OwnedPopup::ButtonAnswer> answers = {{"ButtonClose"}};
    for (const std::string& icon : ClubCard::badges(game().assetManager))
        answers.push_back({icon, [this, icon] { setIcon(icon); }});
    const SceneObject* const chooser =
        m_selectIconUi.ask(game().assetManager, "Assets/Bundles/popup/Club/SelectClub", std::move(answers));
    if (chooser && !m_club.icon.empty()) showPart(*chooser, "Panel/Badges/" + m_club.icon + "/Chosen");
}

void CreateNewClub::finish() {
    PopupsManager& popups = game().popups;
    m_club.name = trim(field("BgName").GetText());
    m_club.description = trim(field("BgDescription").GetText());
    if (const char* fault = manager().faultOfName(m_club.name)) {
        field("BgName").awaitTyping();
        return popups.ShowFlyingMessage(fault);
    }
    if (!manager().validateText(m_club.description))
        return popups.ShowFlyingMessage("Your club description is inappropriate.");
    if (m_isMine)
        manager().UpdateClub(m_club);
    else
        manager().CreateNewClub(m_club);
}
