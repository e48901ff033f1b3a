#pragma once

#include "names/InsertNamePopup.h"
#include "scenes/IQuestAction.h"

#include <memory>
#include <optional>

// A step that goes by a name, since it has no type of node of its own: something is shown, given or
// asked. What the player gets or has to answer comes in any case, also when the scene is skipped.
//
// "music scene-tender" and "sound light" play that music and that sound. "hand Ladle Derov" gives Derov the
// ladle that somebody else holds; "take Cup Derov" gives her a cup of her own.
class TechnicalNodesAction final : public IQuestAction {
public:
    TechnicalNodesAction(CinemaPlayer& player, const std::string& step, int id)
        : IQuestAction(player, id), Cfg(step) {}
    void doWork() override;
    void doSkip() override;
    [[nodiscard]] bool preventsSkipping() const override { return m_preventsSkipping; }
    void freeResources() override { m_name.reset(); }
    // The names of all steps, except those that need another word behind their name.
    [[nodiscard]] static std::vector<std::string_view> stepNames();
    // Assets with tables of rewards. Their entries are names of steps, too.
    [[nodiscard]] static std::vector<std::string_view> rewardTables();

private:
    struct Step;
    static const Step steps[];
    [[nodiscard]] bool comesInAnyCase() const;  // also when the scene is skipped
    void showPicture(std::string_view asset);
    void askName(std::string_view which);
    void playMusic(std::string_view track);
    void playSound(std::string_view sound);
    void lookCloser(std::string_view part);
    void handOver(std::string_view thingAndPerson);
    void takeInHand(std::string_view thingAndPerson);

    struct Reward {
        std::string_view table;
        void (TechnicalNodesAction::*give)(int amount);
    };
    static const Reward rewards[];
    [[nodiscard]] std::optional<int> amountIn(const Reward& reward) const;
    void giveGold(int coins);
    void giveLives(int lives);
    void giveInfiniteLives(int seconds);
    void showHeart(std::string_view child, std::string_view amount, std::function<void()> give);

    const std::string& Cfg;
    bool m_begun = false, m_preventsSkipping = false;
    std::unique_ptr<InsertNamePopup> m_name;
};
