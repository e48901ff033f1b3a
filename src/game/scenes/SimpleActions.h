#pragma once

#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"

class MetagameItem;

class TimerAction final : public IQuestAction {
public:
    TimerAction(CinemaPlayer& player, float delay, int id) : IQuestAction(player, id), Delay(delay) {}
    void doWork() override { completeAfter(Delay); }

private:
    float Delay;
};

// Plays a level, again and again until it is won: also in a scene that is skipped.
class StartLevelAction final : public IQuestAction {
public:
    StartLevelAction(CinemaPlayer& player, int level, int id) : IQuestAction(player, id), LevelIdx(level) {}
    void doWork() override;
    void doSkip() override;

private:
    void play();
    void handleOnEnterMetagame();
    int LevelIdx;
    bool m_begun = false;
};

// Gives something on the island its next look, and shows how that comes about.
class AnimationAction final : public IQuestAction {
public:
    AnimationAction(CinemaPlayer& player, const AnimationActionConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override {}
    void doSkip() override;
    void othersBegan() override { begin(); }
    void frame() override { begin(); }

private:
    void begin();
    MetagameItem* initActionData();
    const AnimationActionConfig& Cfg;
    bool m_initialised = false;
};

// Like AnimationAction, but also puts the thing at a place that the scene names.
class PropsAnimationAction final : public IQuestAction {
public:
    PropsAnimationAction(CinemaPlayer& player, const PropsAnimationConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override;

private:
    MetagameItem* initActionData();
    const PropsAnimationConfig& Cfg;
};

// A piece of the island comes up out of the sea.
class RaisingIslandAction final : public IQuestAction {
public:
    RaisingIslandAction(CinemaPlayer& player, const RaisingIslandNodeConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override { doWork(); }

private:
    const RaisingIslandNodeConfig& Cfg;
};

// A word as loud as in a comic.
class VisualSoundEffectsNodeAction final : public IQuestAction {
public:
    VisualSoundEffectsNodeAction(CinemaPlayer& player, const VisualSoundEffectsConfigs& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;

private:
    const VisualSoundEffectsConfigs& Cfg;
};

// "Later that night": a dark screen with a text, for a moment.
class LocalizedBlackScreenTextAction final : public IQuestAction {
public:
    LocalizedBlackScreenTextAction(CinemaPlayer& player, const std::string& text, int id)
        : IQuestAction(player, id), m_text(text) {}
    void doWork() override { showBlackScreen(m_text); }

private:
    const std::string& m_text;
};
