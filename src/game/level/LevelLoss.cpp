#include "level/LevelLoss.h"

#include "Board.h"
#include "app/Game.h"
#include "level/BuyBoosterPopup.h"
#include "level/EndGamePopup.h"
#include "level/HelpBoosterPopup.h"
#include "level/IntroLevelPopup.h"
#include "level/LevelManager.h"
#include "level/OutOfLivesPopup.h"
#include "level/OutOfMoveTimePopup.h"
#include "meta/MetaGame.h"
#include "ui/PopupsManager.h"

using enum WhiteboardPredefinedId;

LevelLoss::LevelLoss(LevelManager& level, const LevelBalance& balance)
    : level_(level), game_(level.game()), balance_(balance) {}

// The last question decides: a new one takes the place of what is still open.
template <class Popup, class... Given>
Popup& LevelLoss::open(std::vector<OwnedPopup::Answer<Popup>> answers, Given&&... given) {
    closePopup();
    return *popup_.make<Popup>(std::move(answers), game_.assetManager, std::forward<Given>(given)...);
}

void LevelLoss::startLevel() {
    closePopup();
    m_levelPurchaseState = LevelContinueState::DEFAULT;
}

// ---- Out of moves --------------------------------------------------------------------------------------------------

void LevelLoss::OnOutOfMoveTime() {
    if (game_.whiteboard.valueOf(CURRENT_LEVEL) == 1) return level_.RestartCurrentLevel();
    if (!getCurrentPurchaseData()) return onGameOver();
    using enum OutOfMoveTimePopupResultEventArg::Action;
    open<OutOfMoveTimePopup>(
        {{PlayOn, [this] { playOn(); }, true}, {Close, [this] { onGameOver(); }}}, m_levelPurchaseState)
        .Show(level_.GameType());
}

void LevelLoss::playOn() {
    const PurchaseData& step = *getCurrentPurchaseData();
    const WhiteboardEntry coins = game_.whiteboard.GetData(COINS);
    if (coins->Value() < step.Cost) return PopupsManager::OpenBankPopup();
    coins->add(-step.Cost);
    game_.whiteboard.GetData(PICKAXE_COUNT)->add(step.ShovelAmount);
    Quorb::Board& board = *level_.board();
    board.addReplaceBoosters(step.Boosters);
    board.ending().addMoveTime(step.Amount);
    board.turns().drawMoveTime();
    m_levelPurchaseState = static_cast<LevelContinueState>(static_cast<int>(m_levelPurchaseState) + 1);
    closePopup();
}

// ---- Given up ------------------------------------------------------------------------------------------------------

// Before the first move, leaving costs nothing.
void LevelLoss::onOutButton() {
    if (game_.editorMode()) return;
    if (level_.board()->turns().turnsMade() == 0) {
        level_.addReplaysValue(-1);
        onGameOver(false);
        return level_.BackFromLevelToMeta();
    }
    const auto giveUp = [this] {
        if (!level_.board()->IsGameFinished()) onGameOver();  // the last move may have won it meanwhile
    };
    using enum EndGamePopupResultEventArg::Action;
    open<EndGamePopup>({{EndGame, giveUp}, {Close}}).Show(level_.GameType());
}

// ---- Lost ----------------------------------------------------------------------------------------------------------

void LevelLoss::onGameOver(bool removeLive) {
    game_.whiteboard.GetData(LEVEL_FINISHED)->SetValue(1);
    if (level_.GameType() == CoreGameType::VesperCavern)
        game_.lanternsGenerator->OnGameOver(removeLive);
    else
        game_.livesGenerator->onGameOver(removeLive);
    game_.SaveWhiteboardData();
}

// The first level costs no life and is simply begun again.
void LevelLoss::onGameOver() {
    if (game_.whiteboard.valueOf(LEVEL_FINISHED) == 1) return;  // a level ends once
    level_.board()->ending().m_isGameFinished = true;           // what still falls decides nothing more
    const bool firstLevel = game_.whiteboard.valueOf(CURRENT_LEVEL) == 1;
    onGameOver(!firstLevel);
    if (firstLevel) return level_.RestartCurrentLevel();
    ContinueToRetry();
}

void LevelLoss::ContinueToRetry() {
    if (level_.GameType() == CoreGameType::VesperCavern) return level_.BackFromLevelToMeta();
    const int lives = game_.whiteboard.valueOf(LIVES);
    const bool infinite = game_.livesGenerator->isInfiniteLives();
    if (lives < 1 && !infinite) return createOutOfLivesPopup();
    if (lives != 1 || infinite) return Retry(PurchaseItem::UNDEFINED);
    // The last life: something that helps comes first.
    if (const PurchaseItem item = getrecommendedPurchaseItem(); item != PurchaseItem::UNDEFINED)
        createHelpBoosterPopup(item);
    else
        offerRandomBooster();
}

void LevelLoss::createOutOfLivesPopup() {
    using Action = OutOfLivesPopupResultEventArg::Action;
    open<OutOfLivesPopup>({{Action::Retry, [this] { ContinueToRetry(); }}, {Action::Close}}, game_.whiteboard,
        *game_.purchaseManager)
        .Show();
}

// One of those that the player has.
PurchaseItem LevelLoss::getrecommendedPurchaseItem() {
    std::vector<PurchaseItem> candidates;
    for (const StockBooster& booster : stockBoosters())
        if (!booster.boosters.empty() && game_.whiteboard.valueOf(booster.amountId) > 0)
            candidates.push_back(booster.purchaseItem);
    return candidates.empty()
               ? PurchaseItem::UNDEFINED
               : candidates[static_cast<std::size_t>(m_random.range(0, static_cast<int>(candidates.size())))];
}

void LevelLoss::createHelpBoosterPopup(PurchaseItem item) {
    using enum HelpBoosterPopupResultEventArg::Action;
    open<HelpBoosterPopup>(
        {{Use, [this, item] { Retry(item); }}, {Close, [this] { Retry(PurchaseItem::UNDEFINED); }}})
        .Show(item);
}

void LevelLoss::offerRandomBooster() {
    static constexpr PurchaseItem packs[] = {PurchaseItem::PREGAME_BOOSTER_TWO_SMALL_BOMBS_X3,
        PurchaseItem::PREGAME_BOOSTER_CHARGED_CHIBI_X3, PurchaseItem::PREGAME_BOOSTER_CHIBI_WITH_ROCKET_X3};
    const PurchaseItem item = packs[m_random.range(0, static_cast<int>(std::size(packs)))];
    using enum BuyBoosterPopupResultEventArg::Action;
    open<BuyBoosterPopup>(
        {{Purchase, [this, item] { Retry(item); }}, {Close, [this] { Retry(PurchaseItem::UNDEFINED); }},
            {Bank, PopupsManager::OpenBankPopup, true}},
        *game_.purchaseManager)
        .Show(item);
}

void LevelLoss::Retry(PurchaseItem item) {
    auto& popup =
        open<IntroLevelPopup>({}, game_.metaGameManager->GetLevelBallanceData(), *game_.purchaseManager);
    if (level_.IsLegendaryArena())
        popup.ShowLegendaryArena(true);
    else
        popup.Show(true);
    if (item != PurchaseItem::UNDEFINED) popup.SetBoosterSelected(item);
    popup.OnResult.connect(*this, [this](const IntroLevelPopupResultEventArg& result) {
        closePopup();
        if (result.action == IntroLevelPopupResultEventArg::Action::Play)
            level_.RestartCurrentLevel(result.selectedBoosters, result.infiniteBoosters);
        else
            level_.BackFromLevelToMeta();
    });
}
