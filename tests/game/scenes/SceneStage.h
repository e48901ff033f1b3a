#pragma once

#include "GameStage.h"
#include "meta/PopupHolds.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/SceneServices.h"

// The island, on which scenes are played. Twenty frames a second are enough to see whether they end.
class SceneStage : public GameStage {
public:
    explicit SceneStage(const GameStageOptions& options = {.wholeIsland = true}) : GameStage(options) {}

    CinemaPlayer& play(SingleStepContentData scene, const PlayedQuest& quest = {.Id = 110010}) {
        m_over = 0;
        CinemaPlayer& player = engine.scene.create("QuestPlayer").add<CinemaPlayer>();
        player.object().add<MetaGameUIVisibilityController>();  // as the game does for quests
        game().feature<SceneServices>()->announced = [](int, int) {
            return SceneServices::Announced{
                .PreviewImg = "Assets/Bundles/Quest/CanvasBuble", .Story = "Skip"};
        };
        player.Prepare(quest, std::move(scene));
        player.OnCompete.connect([this, &player] {
            ++m_over;
            player.Kill();
        });
        return player;
    }
    [[nodiscard]] bool over() const { return m_over > 0; }
    void wait(Seconds time) {
        for (Seconds left = time; left > 0.01; left -= 0.05) engine.frame(0.05);
    }
    // Lets the scene go on until it is over or has taken far too long; `somebody` acts every 0.4 s.
    // Returns the time that it took.
    Seconds watch(const std::function<void()>& somebody, Seconds longest = 240) {
        Seconds taken = 0;
        for (; !over() && taken < longest; taken += 0.4) {
            wait(0.4);
            if (!over()) somebody();
        }
        return taken;
    }

private:
    int m_over = 0;
};
