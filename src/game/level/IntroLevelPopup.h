#pragma once

#include "level/BoosterButton.h"
#include "level/LevelPictures.h"
#include "level/LevelTypes.h"
#include "popups/IPopup.h"

class BuyBoosterPopup;
class Heart;

struct IntroLevelPopupResultEventArg {
    enum class Action { Cancel, Play, PlayLegendaryArena } action = Action::Cancel;
    BoosterMap selectedBoosters;  // keyed by the value that counts their stock
    BoosterMap infiniteBoosters;
};

// Shows before each level what its goals are, and lets the player choose boosters for it. Making this popup
// also gives the boosters that the player's level has newly unlocked, one kind at a time.
class IntroLevelPopup : public IPopup {
public:
    explicit IntroLevelPopup(Heart& game);
    ~IntroLevelPopup() override;
    void Show(CoreGameType type, bool retry);
    void SetBoosterSelected(PurchaseItem item);  // one that was just bought or recommended
    [[nodiscard]] CoreGameType getGameType() const { return m_gameType; }

    Event<const IntroLevelPopupResultEventArg&> OnResult;

private:
    void showTitle() const;
    void showGoals() const;
    void showLoss() const;  // after a lost try: comforts the player, and says so if little was missing
    void addBoosterButtons();
    void addInfiniteBoosters() const;
    void updateButtons();
    void boosterClick(const StockBooster& booster);
    void buy(BoosterButton& button);
    void endBuying();
    void play();

    [[nodiscard]] const InfiniteBoostersManager& infiniteBoosters() const;

    Heart& m_game;
    CoreGameType m_gameType = CoreGameType::Regular;
    std::optional<LevelPictures> m_pictures;
    std::vector<BoosterButton> m_boosters;
    std::unique_ptr<BuyBoosterPopup> m_buyBoosterPopup;
};
