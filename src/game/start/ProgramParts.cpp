/*
 * Builds what the program keeps through all its games, each part from those before it. The asset
 * manager comes first, the balance loader feeds new files into it, and the texts read from the
 * loader's folder and from the manager. The constructor then joins them by events: new balance
 * files make the texts load anew, and a change of language changes the font.
 */
#include "start/ProgramParts.h"

#include "Engine.h"
#include "FeatureBalance.h"
#include "GameComponents.h"
#include "content/AssetManager.h"
#include "content/BalanceFaults.h"
#include "content/DynamicBallanceLoader.h"
#include "net/ServerConnect.h"
#include "player/MonotonicTimer.h"
#include "player/QuestTimeController.h"
#include "player/VantrelPrefs.h"
#include "text/Font.h"
#include "widgets/LocalizationManager.h"

using Quorb::ServerConnect;

namespace {

const ComponentTypes& componentTypes() {
    // Made at the first call and kept until the program ends, so the reference stays valid for as
    // long as anyone needs it.
    static const ComponentTypes types = gameComponents();
    return types;
}

ContentServices contentServices(Engine& engine) {
    return {.web = engine.web,
        .routines = engine.routines,
        .clock = engine.clock,
        .crashes = engine.crashes,
        .shipped = engine.shipped,
        .writable = engine.writable,
        .server = engine.settings.server("content"),
        .online = [&engine] { return engine.device.online(); },
        .callInADay =
            [&engine](int job, const std::string& key, const std::function<void()>& again) {
                // A day in seconds. The due time stands in the whiteboard under `key` as long as
                // the job waits.
                constexpr int day = 86400;
                QuestTimeController* jobs = QuestTimeController::Instance(engine.scene);
                // Without a controller in the scene nothing is scheduled, and `again` isn't
                // called.
                if (!jobs) return;
                const int due = jobs->SetSingleTimerJob(job, day, [&engine, key, again](int) {
                    // The key goes before `again` runs, so that a new wait begun in there keeps
                    // the due time that it writes.
                    if (Heart* game = Heart::of(engine.scene)) game->whiteboard.RemoveData(key);
                    again();
                });
                if (Heart* game = Heart::of(engine.scene)) game->whiteboard.SetKeyValue(key, due);
            },
        .worker = &engine.worker};
}

// Opens the program's content, and first loads the font in which texts are drawn.
std::unique_ptr<AssetManager> openContent(Engine& engine) {
    auto assets = std::make_unique<AssetManager>(engine.scene, contentServices(engine), componentTypes());
    // If the font is missing, no standard is set here, and the constructor leaves the fonts as
    // they are.
    if (Asset<Font> font = assets->LoadCommonAsset<Font>("fonts/standard"))
        engine.scene.shared<Fonts>().setStandard(std::move(font));
    return assets;
}

std::unique_ptr<DynamicBallanceLoader> openBalance(AssetManager& assets, const std::string& appVersion) {
    assets.scene().shared<BalanceJudge>().faults = featureBalanceFaults;
    // Both callbacks hold `assets` by reference, so the asset manager must outlive the loader. The
    // order of the fields in ProgramParts sees to that.
    return std::make_unique<DynamicBallanceLoader>(
        assets.services(),
        [&assets](DynamicBallanceLoader::Files files) { assets.SetDynamicAssets(std::move(files)); },
        [&assets](const std::string& key, const Bytes& content) { return assets.canUse(key, content); },
        appVersion);
}

std::unique_ptr<ServerConnect> connectServer(Engine& engine) {
    const Settings& settings = engine.settings;
    return std::make_unique<ServerConnect>(engine.web, engine.worker, engine.routines, engine.clock,
        ServerConnect::Options{.url = settings.server("game"), .signatureKey = settings.key("game")});
}

}  // namespace

// Fields are made in the order in which the class declares them, whatever the order here, and
// destroyed in reverse. Moving a declaration can make one part use another that doesn't exist yet.
ProgramParts::ProgramParts(Engine& engine, SceneObject& object)
    : assetManager(openContent(engine)),
      dynamicBallance(openBalance(*assetManager, engine.device.appVersion())),
      localization(std::make_unique<LocalizationManager>(
          LocalizationManager::Sources{.writableFolder = engine.writable,
              .downloadedFolder = dynamicBallance->GetUnzipedPath(),
              .device = engine.device.language(),
              .balanceText =
                  [assets = assetManager.get()](
                      std::string_view key) { return assets->GetDynamicTextAsset(std::string(key)); }})),
      clock(object.add<MonotonicTimer>()),
      server(connectServer(engine)),
      prefs(std::make_unique<VantrelPrefs>(engine.writable, engine.crashes)),
      program{engine, *assetManager, *clock, *server, *prefs, {}} {
    clock->Init(engine.writable, engine.crashes);
    const auto writeItsWay = [this, &engine] {
        auto& fonts = engine.scene.shared<Fonts>();
        if (const Asset<Font>& font = fonts.standard())
            fonts.setStandard(
                font->forLanguage(LocalizationManager::glyphForms(localization->CurrentLanguage())));
    };
    // Once for the language found at the start, as the event tells only of later changes.
    writeItsWay();
    localization->OnLanguageChanged.connect(*this, writeItsWay);
    dynamicBallance->OnChange.connect(*this, [this] { localization->takeNewTexts(); });
}

// Defined here because the header only declares some of the types that its unique pointers delete.
ProgramParts::~ProgramParts() = default;
