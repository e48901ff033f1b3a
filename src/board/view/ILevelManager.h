#pragma once

#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "fwd.h"

#include <string>
#include <string_view>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

// The functions of a level that its board calls. The bodies here are enough for a level that nobody watches.
class ILevelManager {
public:
    virtual ~ILevelManager() = default;

    [[nodiscard]] virtual bool isStarting() const { return false; }
    // Called in place of the board's step while the level is starting.
    virtual void progress(float deltaTime) {}
    [[nodiscard]] virtual bool HasOpenPopup() const { return false; }
    [[nodiscard]] virtual bool getClockBlockMode() const { return false; }
    [[nodiscard]] virtual int GetCurrentLevel() const { return 1; }
    [[nodiscard]] virtual int LevelAttept() const { return 1; }  // the first attempt is 1
    [[nodiscard]] virtual float getChibiComboBallanceMultiplier() const { return 1; }
    [[nodiscard]] virtual ViewObject GetShovelButton() const { return {}; }
    [[nodiscard]] virtual ViewObject GetLegendaryShovelButton() const { return {}; }

    // Handles a tap on a cell: a tutorial may take it, otherwise the board gets it.
    virtual void gameClick(int x, int y) {}
    virtual void setClickBlockMode(bool blocked) {}
    [[nodiscard]] virtual bool IsTutorialUIActive() const { return false; }
    virtual void onBoardClick() {}
    virtual void onOutsideOfBoardClick() {}
    virtual void OnTurnMade() {}
    virtual void OnOutOfMoveTime() {}  // ends the level, or offers more moves
    virtual void OnWin() {}
    virtual void OnPieceRemove(Piece& piece, Piece* trigger) {}
    // Called when a power-up explodes, and when a chibi takes a tile. Both functions return event points.
    virtual int onPowerUpExplode(EPieceType powerUp) { return 0; }
    virtual int OnRainbowExplode() { return 0; }
    virtual void OnDoubleChibiActivation() {}
    virtual void StopCurrentState() {}  // ends the running stage of the win sequence

    // The coins of the win sequence.
    [[nodiscard]] virtual int getRewardData(EPieceType type) const { return 0; }  // coins that a piece brings
    [[nodiscard]] virtual int getCurrentCoinsReward() const { return 0; }  // what the coin counter shows
    virtual void addCoinsToReward(int coins) {}

    // Notes over the board. After the note of ActivateNoSwitchObject the level is lost.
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
