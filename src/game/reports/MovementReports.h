/*
 * Declares the reporter that listens to the purse and to several sources of gifts and looks. After
 * begin() has connected it, it works by itself, except for the two public Report methods, which
 * other reporters or the game call directly.
 */
#pragma once

#include "platform/FacebookManager.h"
#include "player/Purse.h"
#include "player/Reasons.h"
#include "reports/BOReports.h"

// Declarations are enough, as both types are used here by reference alone.
class LevelReports;
struct LoyaltyReward;

// Reports all goods that the player gets and gives, with the reasons that the purse names. Goods of the shop
// are left to ShopReports.
class MovementReports : public ReportFamily {
public:
    // levels is kept as a reference and so must outlive this object.
    MovementReports(BOReports& reports, LevelReports& levels) : ReportFamily(reports), m_levels(levels) {}
    void begin(Heart& game);

    void ReportFirstGold();
    // skin counts from 1. initial marks a first choice rather than a later change.
    void ReportProductMovementArtChange(const std::string& item, int skin, int coins, bool initial);

private:
    void take(const Purse::Amounts& moved, const MoveReason& reason);
    void countCurrency(const Purse::Amounts& moved, const MoveReason& reason) const;
    void ReportProductMovement(
        MovementSource source, WhiteboardPredefinedId good, int count, const std::string& sourceId);
    void ReportProductMovementQuest(int count);
    void ReportProductMovementChallengeReward(const Purse::Amounts& moved);
    void ReportProductMovementMetagame(const MoveReason& reason);
    void ReportProductMovementLivesGift(const FacebookManager::Sent& sent);
    void ReportProductMovementAdWatch(std::string_view product, int count);
    void ReportProductMovementLoyalty(const LoyaltyReward& reward, int daysInRow);
    void report(BOKind kind, MovementSource source, ActionId action, std::string_view product, int count,
        const BOReports::Values& values);

    LevelReports& m_levels;
};
