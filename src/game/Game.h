#pragma once

#include "base/Event.h"
#include "level/LevelTypes.h"
#include "net/ConnectionChecker.h"
#include "player/LivesGenerator.h"
#include "player/Whiteboard.h"
#include "scene/Asset.h"
#include "ui/Applicant.h"
#include "ui/OwnedPopup.h"

#include <memory>
#include <optional>
#include <vector>

class AudioManager;
class ConsentPopup;
class Engine;
class LevelManager;
class LoadingProgress;
class MetaGame;
class PaymentSystem;
class PopupsManager;
class PurchaseManager;
class SceneObject;
class SplashPopup;
class Sprite;
struct Level;

enum class GameMode { Metagame, Core, None };  // the island, a level
enum class PlayerQuorbOutcome { NotPlayed, Lost, Won };
enum class LevelReason { Intro, User, Retry, Quest, Events };

// The game: the player's state and every manager that works on it. There is one at a time; a reload throws it away and
// builds another from the file.
class Game : public Applicant {
public:
    static Game* instance;  // the current one

    Game(Engine& engine, AssetManager& assets, MonotonicTimer& clock, bool editorMode);
    ~Game() override;
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    void InitializeWhiteboard();  // a new player's values, then what the file says
    // The one save. It waits while a scene of a quest plays, and the next one then saves everything.
    void SaveWhiteboardData();

    // The start, one step for each frame of the loading screen, up to the island or the splash screen.
    LoadingProgress& CreateLoadingScreen();
    void DestroyLoadingScreen();
    void PreLoadResources();
    void StartGame();

    // False, and the player stays where he is, when the level can't be read.
    bool SwitchToLevel(const BoosterMap& selectedBoosters, const BoosterMap& infiniteBoosters,
        LevelReason reason, SceneObject* levelCamera, CoreGameType type);
    void SwitchToMetaGame();
    void BackFromLevelToMeta();
    void ReloadGame();  // builds everything anew from the file, in the next frame

    // Levels. None, reported, when it can't be read.
    [[nodiscard]] std::optional<Level> GetLevelData(int levelId, std::string& levelName, CoreGameType type);
    [[nodiscard]] std::string AbcGroup() const { return m_abcGroup.value_or("N/A"); }
    [[nodiscard]] int getCurrentLevelID(CoreGameType type) const;
    [[nodiscard]] int GetCurrentLevelID() const;
    [[nodiscard]] int getCurrentLevelDifficulty(int levelId) const;  // 0 normal, 1 hard
    [[nodiscard]] int GetMaxLevelID() const { return m_maxLevelID; }
    [[nodiscard]] bool NoMoreLevels() const;

    [[nodiscard]] GameMode Mode() const { return m_mode; }
    [[nodiscard]] bool Loaded() const { return m_loaded; }
    [[nodiscard]] bool editorMode() const { return m_editorMode; }
    [[nodiscard]] bool IsIPadScreenRatio() const;
    void SetTimeScale(float scale);
    [[nodiscard]] glm::vec3 GetMainCameraInitialPosition() const;
    [[nodiscard]] glm::vec3 getCharacterPositionFromWhiteboard(const std::string& name) const;

    // Who plays, on what.
    [[nodiscard]] const std::string& InstallId() const { return m_installId; }
    [[nodiscard]] std::int64_t ShortUserID() const { return m_shortUserId; }
    void SaveShortUserID(const std::string& text);  // throws DataError when it is no number
    static std::string ConvertNumberToAlphaNumeric(std::int64_t number);
    [[nodiscard]] bool IsNewVersion() const;
    bool CheckUpdateAplication();         // true once after an update
    void ChangeNotificationPermittion();  // the player wants notifications, or no longer does

    Engine& engine;
    AssetManager& assetManager;
    MonotonicTimer& clock;
    PopupsManager& popups;
    Whiteboard whiteboard;
    ConnectionChecker ConnectionChecker_;
    std::unique_ptr<AudioManager> audioManager;
    std::unique_ptr<LivesGenerator> livesGenerator;
    std::unique_ptr<LanternsGenerator> lanternsGenerator;
    std::unique_ptr<PurchaseManager> purchaseManager;
    std::unique_ptr<PaymentSystem> paymentSystem;
    std::unique_ptr<MetaGame> metaGameManager;
    std::unique_ptr<LevelManager> levelManager;  // from the first level on

    PlayerQuorbOutcome PlayerWonQuorb = PlayerQuorbOutcome::NotPlayed;
    bool WinAnimationIsInProgress = false;
    Event<> OnEnterLevel, OnEnterMetagame;
    Event<> OnLoadingCompleted;  // empty again when it has been raised

private:
    void Init();
    void setMode(GameMode mode);
    void chargeUnfinishedLevel();
    void LoadAllLevelDifficulties();
    void adjustMaxLevelID();
    void instantiateRegions();
    void LoadResources();
    void downloadResources(const std::vector<std::string>& files);
    void showDownloadError();
    void enterIsland();
    void createSplashPopup();
    void onGDPRClick();
    void askToQuit();  // the back key, where there is nothing left to close
    void checkNotifications();
    void checkLaunchFromLocalNotification() const;
    std::string GetOrCreateUniqueInstallId() const;
    void writeMarker(std::string_view name) const;
    [[nodiscard]] Path file(std::string_view name) const;

    bool m_editorMode;
    GameMode m_mode = GameMode::None;
    bool m_loaded = false;
    int m_maxLevelID = 1;
    std::string m_difficultyDataPerlevel;  // a digit for each level
    std::optional<std::string> m_abcGroup;
    std::string m_installId;
    std::int64_t m_shortUserId = -1;
    Ref<LoadingProgress> m_loadingProgress;
    std::vector<Asset<Sprite>> m_boardPictures;  // of each page: there before the first level is opened
    std::unique_ptr<SplashPopup> m_splashPopup;
    OwnedPopup m_quitPopup;
    Ref<SceneObject> m_gdrpAgreementPopup;
};
