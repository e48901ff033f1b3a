#include "Feature.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "LevelMoments.h"
#include "content/AssetManager.h"

std::shared_ptr<void> BuiltFeatures::find(std::type_index type) const {
    const auto found = std::ranges::find(m_features, type, &Built::type);
    return found == m_features.end() ? nullptr : found->feature;
}

void BuiltFeatures::end() {
    while (!m_features.empty()) {
        const std::shared_ptr<void> last = std::move(m_features.back().feature);
        m_features.pop_back();
    }
}

Heart* Heart::of(Scene& scene) { return scene.shared<Ref<Heart>>().get(); }

Heart::Heart(Program& theProgram, bool editorMode)
    : m_levelMoments(std::make_unique<LevelMoments>()),
      m_islandMoments(std::make_unique<IslandMoments>()),
      program(theProgram),
      engine(program.engine),
      assetManager(program.assetManager),
      clock(program.clock),
      server(program.server),
      whiteboard(engine.writable, engine.crashes),
      prefs(program.prefs),
      installation(engine.writable, engine.device.appVersion(), engine.clock, engine.crashes),
      ConnectionChecker_([this] { return engine.device.online(); }, assetManager),
      levels(assetManager, whiteboard, engine.crashes),
      popups(engine.scene.shared<PopupsManager>()),
      levelMoments(*m_levelMoments),
      islandMoments(*m_islandMoments),
      m_editorMode(editorMode) {
    engine.scene.shared<Ref<Heart>>() = this;
}

Heart::~Heart() { endFeatures(); }

// Builds all features first and begins them afterwards, so that each may ask for all others when it begins.
void Heart::build(std::span<const FeatureType> rows) {
    std::vector<std::shared_ptr<void>> built;
    for (const FeatureType& row : rows) {
        std::shared_ptr<void> feature = program.services.find(row.type);
        if (!feature) feature = row.make(*this);
        if (row.built == FeatureType::Built::once && !program.services.find(row.type))
            program.services.add(row.type, feature);
        m_features.add(row.type, feature);
        built.push_back(std::move(feature));
    }
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (rows[i].begin) rows[i].begin(built[i].get(), *this);
}

void Service::enter(Heart& game) {
    m_game = game;
    begin(game);
}

Service::operator const Tracked&() const {
    static const struct Nobody : Tracked {
        Nobody() {
            (void)lifeToken();
            endLife();
        }
    } nobody;
    return m_game ? static_cast<const Tracked&>(*m_game) : nobody;
}

bool Heart::IsIPadScreenRatio() const {
    return engine.device.screenWidth() < 1.5 * engine.device.screenHeight();
}
