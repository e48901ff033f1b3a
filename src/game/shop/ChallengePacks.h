#pragma once

#include "Feature.h"
#include "events/EventsBallanceData.h"
#include "player/ids/ChallengeIds.h"
#include "ui/OwnedPopup.h"

// Two packs a day that the points of challenges pay. They are in the shop, and before a level where the points suffice.
class ChallengePacks : public Feature {
public:
    explicit ChallengePacks(Heart& game);
    // Whoever brings the daily tasks says whether there are any, and whether the first pack is still to be bought, with his
    // help: then one of the first day's two costs what the first task brings.
    std::function<bool()> Unlocked = [] { return false; }, FirstTime = [] { return false; };
    Event<SceneObject&> OnShown;  // in the shop, with the button that buys it
    Event<> OnBought;

    using ChallengePack = EventsBallanceData::ChallengePack;
    static constexpr WhiteboardPredefinedId keys[] = {
        CHALLENGE_BOOSTER_INDEX, CHALLENGE_BOOSTER_INDEX_SECOND};

    bool recreateChallenges();  // once a day; false while those that there are still hold
    [[nodiscard]] const ChallengePack* packOf(WhiteboardPredefinedId key) const;  // none: it was taken
    // The dearest that the points pay, else the cheapest.
    [[nodiscard]] std::optional<WhiteboardPredefinedId> suggested();
    [[nodiscard]] bool payable() const;  // the points suffice for one that is offered
    bool buy(WhiteboardPredefinedId key, const Reason& why = Reasons::challengePack);
    // Its card in this place, with a button that buys it; `changed` comes afterwards.
    void show(WhiteboardPredefinedId key, SceneObject& parent, const Tracked& owner,
        std::function<void()> changed, const Reason& why = Reasons::challengePack);

private:
    void offerBeforeLevel(SceneObject& popup);
    void explain();  // where points come from
    void flyPoints(SceneObject& counter, SceneObject& target) const;

    Heart& m_game;
    std::vector<ChallengePack> m_packs;
    OwnedPopup m_guide;
};
