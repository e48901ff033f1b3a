#include "Feature.h"

#include "Engine.h"
#include "content/AssetManager.h"

Heart* Heart::of(Scene& scene) { return scene.shared<Ref<Heart>>().get(); }

Heart::Heart(Engine& theEngine, AssetManager& assets, MonotonicTimer& theClock,
    Quorb::ServerConnect& theServer, bool editorMode)
    : engine(theEngine),
      assetManager(assets),
      clock(theClock),
      server(theServer),
      whiteboard(engine.writable, engine.crashes),
      installation(engine.writable, engine.device.appVersion(), engine.clock, engine.crashes),
      ConnectionChecker_([this] { return engine.device.online(); }, assets),
      levels(assets, whiteboard, engine.crashes),
      popups(engine.scene.shared<PopupsManager>()),
      m_editorMode(editorMode) {
    engine.scene.shared<Ref<Heart>>() = this;
}

Heart::~Heart() { endFeatures(); }

void Heart::endFeatures() {
    while (!m_features.empty()) {
        // It may still ask for others.
        const std::shared_ptr<void> last = std::move(m_features.back().feature);
        m_features.pop_back();
    }
}

void* Heart::find(std::type_index type) const {
    const auto found = std::ranges::find(m_features, type, &Built::type);
    return found == m_features.end() ? nullptr : found->feature.get();
}

// In two passes, so that each may ask for all others when it begins.
void Heart::build(std::span<const FeatureType> rows) {
    const std::size_t first = m_features.size();
    std::vector<void (*)(void*)> begins;
    for (const FeatureType& row : rows) {
        m_features.push_back({row.type, row.make(*this)});
        begins.push_back(row.begin);
    }
    for (std::size_t i = 0; i < begins.size(); ++i)
        if (begins[i]) begins[i](m_features[first + i].feature.get());
}

bool Heart::IsIPadScreenRatio() const {
    return engine.device.screenWidth() < 1.5 * engine.device.screenHeight();
}
