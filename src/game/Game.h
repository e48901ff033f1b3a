#pragma once

#include "Feature.h"
#include "Island.h"
#include "RunningLevel.h"
#include "player/SaveWatch.h"
#include "popups/OwnedPopup.h"

// The game: the player's state, every feature that works on it, and the switch between the island and a
// level. There is one at a time; a reload throws it away and builds another from the file.
class Game final : public Heart {
public:
    struct Parts {
        Program& program;
        std::span<const FeatureType> features;
        std::function<void()> reload;
        bool editorMode = false;
    };
    explicit Game(const Parts& parts);
    ~Game() override;

    void InitializeWhiteboard();  // sets the values of a new player, then reads the player's file
    Island& createIsland();
    void Init();  // builds all features but those that come with the island's display
    void SwitchToMetaGame();

    void SaveWhiteboardData() override;
    bool SwitchToLevel(const BoosterMap& selectedBoosters, const BoosterMap& infiniteBoosters,
        LevelReason reason, SceneObject* levelCamera, CoreGameType type) override;
    void BackFromLevelToMeta() override;
    void ReloadGame() override { m_reload(); }
    void ChangeNotificationPermittion() override;

private:
    void keepCopy();
    void setMode(GameMode mode);
    void noteUnfinishedLevel();
    void buildFeatures(std::initializer_list<FeatureType::Built> which);
    void checkNotifications();
    void askToQuit();  // when the back key has nothing left to close

    std::span<const FeatureType> m_featureTypes;
    SaveWatch m_saveWatch{clock, [this] { SaveWhiteboardData(); }};
    std::function<void()> m_reload;
    Ref<Island> m_island;
    Ref<RunningLevel> m_level;  // null before the first level
    bool m_islandFeaturesBuilt = false;
    Seconds m_nextCopy = 0;
    OwnedPopup m_quitPopup;
};
