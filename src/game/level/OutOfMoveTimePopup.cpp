#include "level/OutOfMoveTimePopup.h"

#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "popups/PopupsManager.h"
#include "ui/Canvas.h"
#include "widgets/LocalizationManager.h"

using enum OutOfMoveTimePopupResultEventArg::Action;

namespace {

constexpr std::string_view MOVES5 = "Assets/Bundles/popup/OutOfMoves/MovesIcon/5Moves";
constexpr std::string_view MOVES15 = "Assets/Bundles/popup/OutOfMoves/MovesIcon/15Moves";
constexpr std::string_view MOVES50 = "Assets/Bundles/popup/OutOfMoves/MovesIcon/50Moves";
constexpr std::string_view ROCKET_CHIBI_BOMBX2 = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters01";
constexpr std::string_view ROCKET_TNT = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters02";
constexpr std::string_view CHIBI_TNT_TNT = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters03";
constexpr std::string_view BOMBX2 = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters04";
constexpr std::string_view ROCKET_PICKAXE = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters05";
constexpr std::string_view ROCKET_CHIBI = "Assets/Bundles/popup/OutOfMoves/BoosterIcon/Boosters06";

struct Offer {
    // `moves` and `boosters` are pictures of what is offered; each may be missing. Without a `line` the
    // popup keeps the text of its template.
    std::string_view moves, boosters, line;
};
constexpr std::string_view with5 =
    "Add <color=#ec313f>5 moves</color> and <color=#ec313f>boosters</color> to keep playing";
constexpr std::string_view with15 =
    "Add <color=#ec313f>15 moves</color> and <color=#ec313f>boosters</color> to keep playing";
constexpr std::string_view with50 =
    "Add <color=#ec313f>50 moves</color> and <color=#ec313f>boosters</color> to keep playing";
constexpr Offer offers[] = {
    // One offer for each LevelContinueState, in the same order.
    {MOVES5, {}, {}},
    {MOVES5, BOMBX2, with5},
    {MOVES5, ROCKET_PICKAXE, with5},
    {MOVES5, ROCKET_CHIBI, with5},
    {MOVES5, ROCKET_CHIBI_BOMBX2, with5},
    {MOVES15, ROCKET_TNT, with15},
    {MOVES50, CHIBI_TNT_TNT, with50},
};

}  // namespace

void OutOfMoveTimePopup::Show(std::string_view key) {
    if (!open(key,
            {{"ButtonSpeedUp", [this] { OnResult({PlayOn}); }},
                {"ButtonGiveUp", [this] { OnResult({Close}); }},
                {"ButtonClose", [this] { OnResult({Close}); }},
                {"ButtonCoins", [this] { popups().OpenBankPopup({.location = PlayerLocation::Level}); }}}))
        return;
    showGoals();
    showOffer();
}

void OutOfMoveTimePopup::Hide() {
    hideGoals();
    IPopup::Hide();
}

void OutOfMoveTimePopup::showOffer() const {
    const auto step = static_cast<std::size_t>(m_state);
    const Offer& offer = offers[step < std::size(offers) ? step : 0];
    const auto fill = [this](std::string_view holder, std::string_view picture) {
        SceneObject* place = m_ui->findBelow(holder);
        if (!place) return;
        place->setActive(!picture.empty());
        if (!picture.empty()) m_assetManager.instantiate(picture, place);
    };
    fill("HolderMoves", offer.moves);
    fill("HolderBoosters", offer.boosters);
    if (!offer.line.empty()) setText("TextQuit", L::t(offer.line));
}

void OutOfMoveTimePopup::showGoals() {
    SceneObject* goals = m_ui->scene()->find("levelUICurrent/SafeAreaLevel/panel_score/ImageBGCounter2");
    if (!goals) return;
    auto& canvas = goals->add<Canvas>();
    canvas.setOwnSorting(true);
    canvas.setSorting(std::string(POPUPS_LAYER), 0);
    m_goals = canvas;
}

void OutOfMoveTimePopup::hideGoals() {
    if (m_goals) m_goals->remove();
    m_goals = nullptr;
}
