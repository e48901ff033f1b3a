#pragma once

#include "base/Random.h"
#include "level/LevelTypes.h"
#include "meta/SpeechBubble.h"
#include "ui/Presses.h"

#include <future>

class MetaCharacterController;
class MetaGame;

// Something that people do by themselves; a row of BalanceIdleAnimations.json.
struct AnimationConfig {
    std::string Animation;
    int Minimum_Loops = 0, Maximum_Loops = 0;
    int Bubble_Length = 0;  // seconds; 0: says nothing
    std::string Text;
    int Weight = 0;     // the higher, the more often it is chosen
    bool Win = false;   // for reactions to the end of a level: whether it was won
    bool Star = false;  // only after a level that has paid one star
    // The animation can be played once step `StartStep` of `StartQuest` is done, and until step `EndStep` of
    // `EndQuest` is done. Quest 0 counts as always done, quest -1 as never.
    int StartQuest = 0, StartStep = 0, EndQuest = -1, EndStep = 0;
    RECORD(AnimationConfig, Animation, Minimum_Loops, Maximum_Loops, Bubble_Length, Text, Weight, Win, Star,
        StartQuest, StartStep, EndQuest, EndStep)
};
using AnimationConfigs = std::vector<AnimationConfig>;

struct CharacterAnimationsConfigs {
    std::string CharactersName;
    AnimationConfigs AnimationsConfigs;
    RECORD(CharacterAnimationsConfigs, CharactersName, AnimationsConfigs)
};

struct AnimationsBalanceData {
    int FirstDelay = 0, DelayBetween = 0;  // seconds
    std::vector<CharacterAnimationsConfigs> CharactersIdleAnimations, CharactersTapAnimations;
    AnimationConfigs ReactionsAnimations;
    RECORD(AnimationsBalanceData, FirstDelay, DelayBetween, CharactersIdleAnimations, ReactionsAnimations,
        CharactersTapAnimations)
};

// Lets the people of the island live: each turns to the viewer now and then and does something, answers when
// he is tapped, and Derov cheers or is sad when the player comes back from a level. While a popup is open or
// a scene plays, nobody does any of this.
class IdleAnimationsCtrl : public Component, public HandlesDown, public HandlesUp {
public:
    // Set by whoever keeps the quests.
    std::function<bool(int quest, int step)> IsQuestStepFinished;

    void ActivateWinLoseAnimation(PlayerQuorbOutcome outcome);

    void prepare();  // reads the rows, while the island still sleeps
    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& press) override;

protected:
    void start() override;
    void frame() override;
    void disable() override { reset(); }

private:
    static constexpr float towardsTheViewer = -135;
    enum class Kind { idle, tap, afterLevel };
    enum class Phase { waits, turns, acts, over };
    struct ActiveAnimationData {
        std::string character;
        AnimationConfig config;
        Kind kind = Kind::idle;
        Phase phase = Phase::waits;
        Seconds left = 0;  // of the wait, or of the turn
        Seconds turnTime = 0;
        float yaw = towardsTheViewer, turn = 0;  // the direction in which the turn ends, and how far it goes
        std::optional<SpeechBubble> bubble = {};
        Seconds bubbleTime = 0;
        bool completed = false;
    };

    [[nodiscard]] bool isAvailable(const AnimationConfig& config) const;
    [[nodiscard]] const AnimationConfig* GetRandomAnimationByWeight(
        const AnimationConfigs& from, bool win, bool hasRoom = true);
    [[nodiscard]] std::optional<ActiveAnimationData> nextIdle(const std::string& character, Seconds delay);
    [[nodiscard]] bool somebodySpeaks() const;
    void reset();
    void createIdleAnimations();
    void advance(ActiveAnimationData& one);
    void beginTurn(ActiveAnimationData& one);
    void act(ActiveAnimationData& one);
    void rest(ActiveAnimationData& one);
    void AnimCompletedCallback(MetaCharacterController& character);
    void react(const std::string& character);

    Ref<MetaGame> m_metagame;
    std::shared_future<AnimationsBalanceData> m_data;
    LooseRandom m_random;
    std::optional<std::vector<ActiveAnimationData>> m_activeAnimations;  // none after a reset
    Seconds m_delay = 0;
    bool m_oneStarWon = true;  // in the last level
    Ref<MetaCharacterController> m_poinerDown;
    std::string m_tapped;
};
