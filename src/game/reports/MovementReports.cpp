/*
 * Turns changes of the player's goods into records for BOReports and into currency events for the
 * analytics service. A move of the purse arrives in take(), which first has its currencies counted
 * and then picks, by the reason's source, the method that builds the record. Gifts by the social
 * network, loyalty gifts and looks bought on the island don't pass through take() but have signals
 * of their own. Apart from loyalty gifts, the records built here go through report(), which sets
 * the fields they share. Moves within a level are handed on to LevelReports, and rewards for
 * videos carry the key that QuestReports has put into m_reports.adWatch.
 */
#include "reports/MovementReports.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "challenges/ChallengesManager.h"
#include "events/GameEventsManager.h"
#include "gifts/LoyaltyManager.h"
#include "meta/SkinChoice.h"
#include "platform/DeviceServices.h"
#include "player/ids/ChallengeIds.h"
#include "quests/QuestsManager.h"
#include "reports/LevelReports.h"
#include "reports/QuestReports.h"

using enum WhiteboardPredefinedId;

void MovementReports::begin(Heart& game) {
    game.purse.OnMove.connect(this, &MovementReports::take);
    game.engine.scene.shared<DeviceServices>().facebookManager->OnSent.connectOnce(
        this, &MovementReports::ReportProductMovementLivesGift);
    // The feature of the gifts is built only with the island.
    game.islandMoments.shown.connect(*this, [this](int) {
        // Inside the lambda, the plain name game would mean the parameter of begin(), which isn't
        // captured; this->game() asks the base class when the island is shown. If the feature is
        // missing even then, loyalty gifts go unreported.
        if (auto* gifts = this->game().feature<LoyaltyManager>())
            gifts->OnRewarded.connectOnce(this, &MovementReports::ReportProductMovementLoyalty);
    });
    // Looks arrive counted from 0 and are reported from 1, so look 0 becomes 1. QuestReports does
    // this addition before it calls ReportProductMovementArtChange, which therefore must not add
    // anything itself.
    game.islandMoments.lookBought.connect(*this, [this](const std::string& thing, int look, int coins) {
        ReportProductMovementArtChange(thing, look + 1, coins, false);
    });
}

// The order matters: the currency events and the note to m_levels come before the check of the
// action, so moves with None or Deposit are still counted there, though they make no product
// record here.
void MovementReports::take(const Purse::Amounts& moved, const MoveReason& reason) {
    countCurrency(moved, reason);
    if (const auto coins = moved.find(COINS); coins != moved.end() && coins->second > 0)
        m_levels.OnBoughtGoldInCoreGame(coins->second);
    if (reason.why.action == ActionId::None || reason.why.action == ActionId::Deposit) return;
    switch (reason.why.source) {
    case MovementSource::ChapterReward:
        // The source id is made of area and day as the whiteboard holds them at this moment: area
        // 3 and day 2 give "3.2". One record goes out for each good in the move.
        for (const auto& [good, amount] : moved)
            ReportProductMovement(reason.why.source, good, amount,
                fmt::format(
                    "{}.{}", game().whiteboard.valueOf(QUEST_AREA), game().whiteboard.valueOf(QUEST_DAY)));
        break;
    case MovementSource::VersionUpdate:
    case MovementSource::CompleteTutorial:
        // Both sources share this branch and differ in the source id alone: an update names the
        // version of the app, the tutorial leaves the id empty.
        for (const auto& [good, amount] : moved)
            ReportProductMovement(reason.why.source, good, amount,
                reason.why.source == MovementSource::VersionUpdate ? game().engine.device.appVersion() : "");
        break;
    case MovementSource::Quests:
        // Goods other than coins are passed over here, so a step that gives coins and something
        // else makes a single record.
        for (const auto& [good, amount] : moved)
            if (good == COINS) ReportProductMovementQuest(amount);
        break;
    case MovementSource::RewardVideo:
        // Whatever isn't coins is told as lives, so a new kind of reward for videos needs a case
        // of its own here.
        for (const auto& [good, amount] : moved)
            ReportProductMovementAdWatch(good == COINS ? BOProduct::Coins : BOProduct::Lives, amount);
        break;
    case MovementSource::ChallengeReward: ReportProductMovementChallengeReward(moved); break;
    default:
        if (reason.product.empty())
            return;  // the goods are reported with the event, pack or club that brought them
        // From here on the record is built from the reason, not from the amounts moved. It names
        // the product, its amount, its price and the package, which a move of the purse alone
        // doesn't tell. In core mode, or with GameLevels as the source, LevelReports adds what it
        // knows of the level.
        if (game().Mode() == GameMode::Core || reason.why.source == MovementSource::GameLevels)
            m_levels.ReportProductMovementForLevel(
                reason.why.action, reason.product, reason.amount, reason.price, reason.package);
        else
            ReportProductMovementMetagame(reason);
    }
}

// Tells the analytics service how many coins, stars and challenge points the player has got or spent.
void MovementReports::countCurrency(const Purse::Amounts& moved, const MoveReason& reason) const {
    // These names reach the analytics service as they stand, while product serves to recognise
    // below the good that the reason speaks of.
    constexpr struct {
        WhiteboardPredefinedId good;
        std::string_view product, name;
    } currencies[] = {{COINS, BOProduct::Coins, "Gold"}, {STARS, BOProduct::Stars, "Stars"},
        {CHALLENGE_POINTS, BOProduct::ChallengePoints, "Challenge Points"}};
    for (const auto& [good, product, name] : currencies) {
        const auto found = moved.find(good);
        // A currency that is absent or moved by 0 makes no event, so one move gives between none
        // and three events.
        if (found == moved.end() || found->second == 0) continue;
        const bool earned = found->second > 0;
        const Reason& why = reason.why;
        // A reason may have a separate text for spending. It is taken only for a loss and only if
        // it isn't empty; otherwise the text for earning serves both ways.
        const std::string_view told = earned || why.spent.empty() ? why.told : why.spent;
        // If the reason names this very currency as its product, its own amount is told; otherwise
        // the amount moved without its sign. A booster bought for 900 coins moves -900 and is told
        // as 900, with the event's name showing the direction.
        const int amount = reason.product == product ? reason.amount : std::abs(found->second);
        // The text is itself a format string that reason.of fills in, hence fmt::runtime. It is
        // read at run time, so a malformed one throws instead of failing the build. Gold_Balance
        // is the balance of coins even when stars or points have moved.
        game().engine.crashes.logEvent(earned ? "earn_virtual_currency" : "spend_virtual_currency",
            {{"item_name", fmt::format(fmt::runtime(told), reason.of)},
                {"virtual_currency_name", std::string(name)}, {"value", std::int64_t{amount}},
                {"Gold_Balance", std::int64_t{game().whiteboard.valueOf(COINS)}}});
    }
}

// ---- Records ------------------------------------------------------------------------------------

void MovementReports::report(BOKind kind, MovementSource source, ActionId action, std::string_view product,
    int count, const BOReports::Values& values) {
    // The source goes out both as a number and as a name, and the name is looked up from the
    // number so that the two can't disagree. The caller's values hold just what its kind of record
    // adds.
    BOBaseEvent event(kind);
    event.set({{movement_source_type_id, static_cast<int>(source)},
        {movement_source_type_name, BOReports::movementSourceTypeNameById(static_cast<int>(source))},
        {product_action_id, static_cast<int>(action)}, {product_id, product}, {product_count, count},
        {level_version, m_reports.levelVersion()}});
    m_reports.report(std::move(event), values);
}

void MovementReports::ReportProductMovement(
    MovementSource source, WhiteboardPredefinedId good, int count, const std::string& sourceId) {
    report(BOKind::BOProductMovement, source, ActionId::Reward, BOReports::WbIdToProductId(good), count,
        {{movement_source_id, sourceId}, {package_id, ""}});
}

// The count is the whole balance at the time of the call, so the moment decides the number: with
// 500 coins on the whiteboard, 500 are reported.
void MovementReports::ReportFirstGold() {
    ReportProductMovement(MovementSource::FirstGold, COINS, game().whiteboard.valueOf(COINS), "");
}

void MovementReports::ReportProductMovementArtChange(
    const std::string& item, int skin, int coins, bool initial) {
    // A first choice and a later change are the same kind of record and are told apart by their
    // source. QuestReports passes 0 coins for the first choice; the island passes the price paid.
    report(BOKind::BOProductMovementArtChange,
        initial ? MovementSource::ArtSelection : MovementSource::ArtSelectionChange, ActionId::Purchase, item,
        1, {{attribute_value3, skin}, {payment_amount_1, coins}, {payment_product_id_1, BOProduct::Coins}});
}

void MovementReports::ReportProductMovementQuest(int count) {
    const auto* quests = game().feature<QuestsManager>();
    if (!quests) return;
    // The key has the form that QuestReports gives to the step's own records, such as
    // "Quest_12_3", so the coins can be matched with the step. It is built from the step that is
    // current now, so the reward has to be moved before the quest goes on to its next step.
    const int quest = quests->playedQuest();
    const std::string key = QuestReports::keyOf(quest, quests->GetCurrentStepOfQuest(quest));
    BOReports::Values values = m_levels.armedBoosters();
    values.insert(values.end(), {{movement_source_id, key}, {keyid, key}, {payment_amount_1, 0},
                                    {payment_product_id_1, BOProduct::Coins}});
    report(BOKind::BOProductMovementQuest, MovementSource::Quests, ActionId::Reward, BOProduct::Coins, count,
        values);
}

void MovementReports::ReportProductMovementChallengeReward(const Purse::Amounts& moved) {
    const Whiteboard& values = game().whiteboard;
    // A current challenge is needed here, since its description is read for each record. Moves
    // with ChallengeReward as their source must therefore come while the challenge is still there.
    const auto* challenge = game().feature<ChallengesManager>()->getCurrentChallenge();
    const std::string key = BOReports::CurrentChallengeKeyId(values);
    // The whiteboard is taken to hold the new balance already, so the amount moved is subtracted
    // again: 150 coins now and 50 moved give 100 before. A good that isn't in the move keeps its
    // present value.
    const auto before = [&](WhiteboardPredefinedId good) {
        const auto found = moved.find(good);
        return values.valueOf(good) - (found == moved.end() ? 0 : found->second);
    };
    for (const auto& [good, amount] : moved)
        report(BOKind::BOProductMovementChallengeRewardEvent, MovementSource::ChallengeReward,
            ActionId::Reward, good == COINS ? BOProduct::Coins : BOProduct::ChallengePoints, amount,
            {{movement_source_id, key}, {keyid, key}, {resource_amount_1, before(COINS)},
                {resource_amount_13, before(CHALLENGE_POINTS)},
                {event_attribute20_name, challenge->description},
                {event_attribute20_value, values.valueOf(CHALLENGE_CURRENT_TOTAL)}});
}

void MovementReports::ReportProductMovementMetagame(const MoveReason& reason) {
    const bool lanterns = reason.product == BOProduct::Lanterns;
    BOReports::Values values = {{package_id, reason.package}, {payment_amount_1, reason.price},
        {payment_product_id_1, BOProduct::Coins}};
    // Lanterns belong to an event, so their record also names that event and tells how many
    // lanterns the player holds. This needs the GameEventsManager feature.
    if (lanterns) {
        const GameEvent& cavern = game().feature<GameEventsManager>()->getGameEvent(EventType::VESPER_CAVERN);
        values.insert(values.end(), {{movement_source_id, BOReports::EventKeyId(cavern)},
                                        {resource_amount_17, game().whiteboard.valueOf(LANTERNS)}});
    }
    // A source given by the reason wins. Only for Unknown is one put in its place: LiveGift for
    // lanterns, LivePurchase for other goods.
    report(lanterns ? BOKind::BOProductMovementMetagameVesperCavern : BOKind::BOProductMovementMetagame,
        reason.why.source != MovementSource::Unknown ? reason.why.source
        : lanterns                                   ? MovementSource::LiveGift
                                                     : MovementSource::LivePurchase,
        reason.why.action, reason.product, reason.amount, values);
}

// Reports each gift that went out by the social network. Lanterns count as lives here.
void MovementReports::ReportProductMovementLivesGift(const FacebookManager::Sent& sent) {
    // Without a request id there is nothing to build the source id from, so such a sending isn't
    // reported.
    if (sent.request.empty()) return;
    const ActionId action =
        sent.action == FacebookManager::SEND_LIFE_ACTION ? ActionId::SendLives : ActionId::SendLanterns;
    // Each receiver gets a record of his own with a count of 1. His id is added to the request's,
    // so request "55" sent to "7" and "8" gives "55_7" and "55_8".
    for (const std::string& to : sent.to)
        report(BOKind::BOProductMovementLivesGift, MovementSource::LiveGift, action, BOProduct::Lives, 1,
            {{movement_source_id, sent.request + "_" + to}});
}

void MovementReports::ReportProductMovementAdWatch(std::string_view product, int count) {
    // The key is the one made when the video was offered or begun, and it stays in place after the
    // video has ended. That is how the reward joins the video's other records, whichever of the
    // two is reported first.
    report(BOKind::BOProductMovementAdWatch, MovementSource::RewardVideo, ActionId::Reward, product, count,
        {{movement_source_id, m_reports.adWatch}, {keyid, m_reports.adWatch}, {attribute_value1, count},
            {attribute_name1, product == BOProduct::Lives ? "Lives" : "Coins"}});
}

void MovementReports::ReportProductMovementLoyalty(const LoyaltyReward& reward, int daysInRow) {
    // Goes past report(), since the type's id and name are written here directly instead of being
    // derived from a MovementSource.
    for (const auto& [good, amount] : reward.rewards)
        m_reports.report(BOKind::BOProductMovementLoyalty,
            {{movement_source_type_id, 8}, {movement_source_type_name, "New Loyalty"},
                {product_action_id, static_cast<int>(ActionId::Reward)},
                {product_id, BOReports::WbIdToProductId(good)}, {product_count, amount},
                {attribute_value2, daysInRow}});
}
