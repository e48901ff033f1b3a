#pragma once

#include "player/UnitGenerator.h"

// Lives: a lost level costs one, and one comes back every 20 minutes. While infinite lives run, levels
// are free.
class LivesGenerator : public UnitGenerator {
public:
    static constexpr int most = 7;

    // `levelFinished` is false when the last run ended inside a regular level, which then costs its life now.
    LivesGenerator(Whiteboard& whiteboard, MonotonicTimer& clock, std::function<void()> save, int maxLives,
        bool levelFinished);

    void AddLives(int lives) { add(lives); }
    void refillLives() { refill(); }
    void onGameOver(bool removeLive);
    // To be called when the player is back on the island. Forgets that the last level began with infinite
    // lives. Such a level costs no life, even if they run out before its end.
    void backFromLevel() { m_RemaninigInfinitiveTime = 0; }
    void checkRemaninigInfinitiveTime() { m_RemaninigInfinitiveTime = getInfinitLivesRemainingTimeSec(); }
    // True also when infinite lives have run out during the level that began with them.
    [[nodiscard]] bool isInfiniteLives() const {
        return m_RemaninigInfinitiveTime > 0 || getInfinitLivesRemainingTimeSec() > 0;
    }
    [[nodiscard]] int getInfinitLivesRemainingTimeSec() const {
        return withinValue(std::int64_t{m_infinitiveLivesTimeOut->Value()} - now());
    }
    [[nodiscard]] int GetLivesRefillAmount() const { return refillAmount(); }
    [[nodiscard]] int GetLifeRemainingTime() { return remainingTime(); }

    // Minutes of infinite lives that wait for the player to collect them, or for the next return to
    // the island.
    void AddWaitingInfiniteLifes(int minutes) { addWaiting(*m_waitingInfiniteLifesData, minutes); }
    void AddWaitingMetagameInfiniteLifes(int minutes) {
        addWaiting(*m_waitingMetagameInfiniteLifesData, minutes);
    }
    void ReleaseWaitingInfiniteLifes() { release(*m_waitingInfiniteLifesData); }
    void ReleaseWaitingMetagameInfiniteLifes() { release(*m_waitingMetagameInfiniteLifesData); }

private:
    void addWaiting(WhiteboardData& waiting, int minutes);
    void release(WhiteboardData& waiting);
    void onInfiniteLivesAdded();

    WhiteboardEntry m_infinitiveLives, m_infinitiveLivesTimeOut, m_waitingInfiniteLifesData,
        m_waitingMetagameInfiniteLifesData;
    WhiteboardEntry m_area, m_day;
    int m_RemaninigInfinitiveTime = 0;
};

// Lanterns: the lives of the cavern's levels. One comes back every 30 minutes.
class LanternsGenerator : public UnitGenerator {
public:
    static constexpr int most = 5;

    LanternsGenerator(Whiteboard& whiteboard, MonotonicTimer& clock, std::function<void()> save,
        int maxLanterns, bool levelFinished);

    void AddLanterns(int lanterns) { add(lanterns); }
    void RefillLanterns() { refill(); }
    void OnGameOver(bool removeLantern) {
        if (removeLantern) takeOne();
    }
    [[nodiscard]] int GetLanternsRefillAmount() const { return refillAmount(); }
    [[nodiscard]] int GetLanternRemainingTime() { return remainingTime(); }
};
