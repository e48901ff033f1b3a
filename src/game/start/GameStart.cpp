#include "start/GameStart.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "content/FailedPacks.h"
#include "content/StuckDownload.h"
#include "net/ServerConnect.h"
#include "platform/AudioManager.h"
#include "platform/DeviceServices.h"
#include "player/ids/StoryIds.h"
#include "popups/ButtonForwarder.h"
#include "popups/ExitScreen.h"
#include "settings/PrivacyText.h"
#include "start/LoadingProgress.h"
#include "start/SplashPopup.h"
#include "ui/Image.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

GameStart::GameStart(Game& game) : m_game(game), m_assets(game.assetManager) {}
GameStart::~GameStart() { endLife(); }

// ---- Loading ------------------------------------------------------------------------------------

LoadingProgress* GameStart::CreateLoadingScreen() {
    SceneObject* screen = m_assets.instantiate("Assets/Bundles/bootstrap/CanvasFirstLoadingScreen");
    LoadingProgress* progress = screen ? screen->get<LoadingProgress>() : nullptr;
    if (!progress) return nullptr;
    m_loadingProgress = progress;
    progress->Init();
    return progress;
}

void GameStart::DestroyLoadingScreen() {
    if (m_loadingProgress) m_loadingProgress->object().destroy();
    m_loadingProgress = nullptr;
    const Event<> completed = std::exchange(OnLoadingCompleted, {});
    completed();
}

void GameStart::PreLoadResources() { runFrom(0); }

// Runs one of the steps below, and queues the next one. So the loading screen moves on when they take long.
void GameStart::runFrom(std::size_t step) {
    using Step = void (*)(GameStart&);
    static constexpr Step steps[] = {
        [](GameStart& start) { start.m_assets.Init(); },
        [](GameStart& start) { start.m_assets.deleteOutdatedBundleFiles(); },
        [](GameStart& start) { start.m_assets.levels.CheckUpdate(); },
        [](GameStart& start) { start.m_assets.specialOffers.CheckUpdate(); },
        [](GameStart& start) { start.LoadResources(); },
    };
    steps[step](*this);
    if (step + 1 < std::size(steps) && m_loadingProgress)
        m_loadingProgress->OnUpdate.emplace_back([self = Ref(this), step] {
            if (self) self->runFrom(step + 1);
        });
}

// Fetches the packs that the player's island lacks, and opens the island. If that fails, opens the newest
// island on the device.
void GameStart::LoadResources() {
    const int island = m_assets.newestReachableIsland(m_game.whiteboard.valueOf(LAST_DISCOVERED_ISLAND));
    const std::vector<std::string> missing = m_assets.getMissingBundlesForIsland(island);
    if (missing.empty() || !m_game.ConnectionChecker_.isConnected()) return openIsland();
    const AssetBundlesConfig& config = m_assets.AssetBundlesCfg();
    const FailedPacks failed(m_assets.services());
    const auto isOfNoUse = [&](const std::string& pack) {
        return failed.isOfNoUse(config.RootFolder + pack);
    };
    if (std::ranges::any_of(missing, isOfNoUse) || !failed.save()) return openIsland();
    AssetBundlesDownloader& downloader = m_assets.GetDownloader();
    downloader.Start(config, missing);
    downloader.OnDone.connect(this, &GameStart::openIsland);
    m_loadingProgress->SetBundleDownloader(downloader);
    m_game.engine.routines.start(endWhenStuck(downloader), this);
}

void GameStart::openIsland() {
    m_island = m_game.createIsland();
    const int island = m_island->LastDiscoveredIsland();
    if (!m_assets.getMissingBundlesForIsland(island).empty()) return showDownloadError();
    m_assets.LoadIslandBundlesFiles(island);
    m_loadingProgress->OnUpdate.emplace_back([self = Ref(this)] {
        if (self) self->StartGame();
    });
}

// Tells the player that not even the first island could be downloaded. The start goes no further.
void GameStart::showDownloadError() {
    const SceneObject* popup = m_assets.instantiate(CONNECTION_LOST_POPUP_BUNDLES);
    if (!popup) return;
    for (const char* button : {"Panel/CloseButton", "Panel/RetryButton", "Panel/ImageShadowBtn"})
        showPart(*popup, button, false);
    writePart(*popup, "Panel/Ribbon/TextTitle", L::t("Download Error"));
    writePart(
        *popup, "Panel/Text", L::t("Unable to download additional content !!! \n Try to restart the game"));
}

// ---- The first screens --------------------------------------------------------------------------

void GameStart::StartGame() {
    m_game.Init();
    DestroyLoadingScreen();
    const auto& services = m_game.engine.scene.shared<DeviceServices>();
    if (services.googleManager->IsLoggedIn() && services.facebookManager->IsLoggedIn())
        enterIsland();
    else
        createSplashPopup();
}

// The player agrees to one of two texts. Who has agreed to a game that sends nothing is asked again when it
// has got servers. Once he has agreed to what is sent, he needn't be asked for the other text.
static constexpr std::string_view toWhatIsSent = "gdpr", toNothingSent = "gdpr_nothing_sent";

bool GameStart::hasAgreed() const {
    const Installation& files = m_game.installation;
    return files.hasMarker(toWhatIsSent) ||
           (!PrivacyText::isSent(m_game.engine) && files.hasMarker(toNothingSent));
}

void GameStart::createSplashPopup() {
    if (m_splashPopup) return;
    m_game.feature<AudioManager>()->switchBgMusic("title");
    m_splashPopup = std::make_unique<SplashPopup>(m_assets);
    const auto tell = [this](std::string_view step) { m_game.progressMade(step, ""); };
    m_splashPopup->OnStep.connect(*this, tell);
    tell("SplashShow");
    m_splashPopup->Show();
    m_game.engine.routines.start(prepareIsland(), this);
    m_splashPopup->OnClose.connect(*this, [this] {
        m_game.progressMade("SplashClose", "");
        m_splashPopup->Hide();
        m_splashPopup.reset();
        enterIsland();
    });
    if (hasAgreed()) return letPlay();
    m_gdrpAgreementPopup = m_assets.instantiate("Assets/Bundles/bootstrap/GDPR");
    ButtonForwarder* buttons = m_gdrpAgreementPopup ? m_gdrpAgreementPopup->get<ButtonForwarder>() : nullptr;
    if (!buttons) return m_splashPopup->ShowButtons();
    m_game.settingsUsed("Shown GDPR terms");
    // The same pages as in the settings.
    const auto read = [this](std::string_view address, std::string_view ownPage) {
        return [this, address, ownPage] {
            m_terms.open(*m_gdrpAgreementPopup, m_game.engine.settings.server(address), ownPage);
        };
    };
    buttons->answer(*this, {{"UpdateButton", [this] { onGDPRClick(); }},
                               {"TermsButton", read("terms", "Assets/Bundles/bootstrap/Terms")},
                               {"PrivacyButton", read("privacy", "Assets/Bundles/bootstrap/Privacy")}});
    m_game.engine.routines.start(showConsent(), this);
}

static bool hasItsPictures(const SceneObject& popup) {
    return std::ranges::all_of(popup.getAllBelow<Image>(), [](const Image* image) {
        return !image->sprite() || !image->sprite()->texture() || image->sprite()->texture()->id() != 0;
    });
}

// Shows the consent popup once its pictures are read. Otherwise its text would lie on the title for a moment.
Routine GameStart::showConsent() {
    constexpr Seconds longestWait = 3;
    const Seconds since = m_game.engine.clock.real();
    const auto waits = [this, since] {
        return m_gdrpAgreementPopup && !hasItsPictures(*m_gdrpAgreementPopup) &&
               m_game.engine.clock.real() - since < longestWait;
    };
    auto& screens = m_game.engine.scene.shared<ExitScreens>();
    screens.Pause();  // the key back would meet the title
    m_gdrpAgreementPopup->setActive(false);
    while (waits()) co_await nextFrame();
    screens.Resume();
    if (m_gdrpAgreementPopup) m_gdrpAgreementPopup->setActive(true);
}

void GameStart::onGDPRClick() {
    m_game.installation.writeMarker(PrivacyText::isSent(m_game.engine) ? toWhatIsSent : toNothingSent);
    m_assets.DestroyAsset(m_gdrpAgreementPopup.get());
    letPlay();
}

void GameStart::letPlay() {
    m_splashPopup->ShowButtons();
    m_game.server.speakOfPlayer(true);
}

// Prepares the island while the player looks at the first screens.
Routine GameStart::prepareIsland() {
    do co_await nextFrame();
    while (!m_island->isMetaGameActive() && m_island->prepareNextPart());
}

void GameStart::enterIsland() {
    m_game.server.speakOfPlayer(true);  // also of somebody who is signed in everywhere, and was never asked
    // Drops the first screens' pictures once the screens are gone, which they are only at the end of
    // this frame.
    m_game.engine.tweens.call(
        0.1, [this] { m_assets.dropUnused(); }, this);
    while (m_island->prepareNextPart()) {
    }
    m_game.SwitchToMetaGame();
    if (m_island->LastDiscoveredIsland() < m_game.whiteboard.valueOf(LAST_DISCOVERED_ISLAND))
        m_game.popups.ShowFlyingMessage("Your newest island can't be fetched just now.");
}
