#pragma once

#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "fwd.h"

#include <string>
#include <string_view>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

// What a board asks of the level that it is played in. The bodies here suit a level that nobody
// watches.
class ILevelManager {
public:
    virtual ~ILevelManager() = default;

    [[nodiscard]] virtual bool isStarting() const { return false; }
    virtual void progress(float deltaTime) {}  // in place of the board's step, while it is starting
    [[nodiscard]] virtual bool HasOpenPopup() const { return false; }
    [[nodiscard]] virtual bool getClockBlockMode() const { return false; }
    [[nodiscard]] virtual int GetCurrentLevel() const { return 1; }
    [[nodiscard]] virtual int LevelAttept() const { return 1; }  // from 1
    [[nodiscard]] virtual float getChibiComboBallanceMultiplier() const { return 1; }
    [[nodiscard]] virtual ViewObject GetShovelButton() const { return {}; }
    [[nodiscard]] virtual ViewObject GetLegendaryShovelButton() const { return {}; }

    // A tap on a cell, which a tutorial may want for itself.
    virtual void gameClick(int x, int y) {}
    virtual void setClickBlockMode(bool blocked) {}
    [[nodiscard]] virtual bool IsTutorialUIActive() const { return false; }
    virtual void onBoardClick() {}
    virtual void onOutsideOfBoardClick() {}
    virtual void OnTurnMade() {}
    virtual void OnOutOfMoveTime() {}  // ends the level, or sells more moves
    virtual void OnWin() {}
    virtual void OnPieceRemove(Piece& piece, Piece* trigger) {}
    // Returns event points, as the next one does.
    virtual int onPowerUpExplode(EPieceType powerUp) { return 0; }
    virtual int OnRainbowExplode() { return 0; }
    virtual void OnDoubleChibiActivation() {}
    virtual void StopCurrentState() {}  // the running stage of the win sequence is over

    // Coins of the win sequence.
    [[nodiscard]] virtual int getRewardData(EPieceType type) const { return 0; }  // coins that a piece brings
    [[nodiscard]] virtual int getCurrentCoinsReward() const { return 0; }  // what the coin counter shows
    virtual void addCoinsToReward(int coins) {}

    // Notes over the board. After the one of ActivateNoSwitchObject the level ends as lost.
    virtual void ActivateNoMovesObject(float delay, float duration) {}
    virtual void ActivateReshuffleObject(float delay, float duration) {}
    virtual void ActivateNoSwitchObject(float delay, float duration) {}

    // Reports.
    virtual void ReportBoosterActivation(std::string_view productId) {}
    virtual void ReportBoosterGenerated(EPieceType powerUp) {}
    virtual void ReportBoosterExploded(EPieceType powerUp) {}
    virtual void ReportBoostersExplosion(int count) {}
    virtual void ReportDoubleChibiExplosion() {}
    virtual void ReportBoosterCreated(EPieceType powerUp) {}
    virtual void ReportProductReceived(std::string_view productId, int count) {}
    virtual void ReportHardEmitToEasy(int level, int attempt) {}
    virtual void ReportNonFatal(std::string_view message, const std::string& details) {}
};

#pragma GCC diagnostic pop
