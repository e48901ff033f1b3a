#include "quests/ChapterEnd.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "gifts/Goods.h"
#include "meta/IslandsMapPopup.h"
#include "meta/MetaGame.h"
#include "quests/QuestsManager.h"
#include "text/Text.h"
#include "ui/Text.h"

namespace {

void writeName(const SceneObject& popup, const std::string& name) {
    const SceneObject* place = popup.findBelow("TextName");
    if (Text* text = place ? place->get<Text>() : nullptr) text->setText(name);
}

}  // namespace

void ChapterEnd::show() {
    const SceneObject* shown = m_popup.ask(m_game.assetManager, "Assets/Bundles/Quest/CanvasDayComplitedV3",
        {{"ButtonReward", [this] { announce(m_quests.takeReward()); }}});
    if (!shown) return;
    writeName(*shown, m_quests.chapterName());
    if (const SceneObject* places = shown->findBelow("Goods")) layOut(*places);
}

// The coins lie in the middle, the others around them.
void ChapterEnd::layOut(const SceneObject& places) const {
    std::size_t place = 0;
    for (const auto& [good, amount] : m_quests.chapterReward()) {
        if (amount <= 0 || place == places.children().size()) continue;
        SceneObject& holder = *places.child(place++);
        if (SceneObject* plaque = holder.find("Plaque")) plaque->setActive(true);
        const SceneObject* shown = Goods::show(m_game.assetManager, good, amount, holder);
        if (Text* text = shown ? shown->getBelow<Text>() : nullptr) text->setColour(Colour(1, 1, 1, 1));
    }
}

void ChapterEnd::announce(bool newArea) {
    constexpr Seconds areaStays = 7.5, chapterStays = 5;
    const auto goOn = [this] { m_quests.OpenNextChapter(); };
    if (newArea && !m_quests.NoMoreQuests()) {
        MetaGame& island = *m_game.feature<MetaGame>();
        const int area = m_game.whiteboard.valueOf(WhiteboardPredefinedId::QUEST_AREA);
        if (const auto place = IslandsMapPopup::placeOf(area, island.ActiveIsland()))
            island.CameraJumpToTarget(*place);
    }
    const SceneObject* shown = m_popup.ask(m_game.assetManager,
        newArea ? "Assets/Bundles/popup/CanvasAreaCompleted" : "Assets/Bundles/Quest/CanvasNewDay",
        {{"ButtonClose", goOn}});
    if (!shown) return goOn();
    writeName(*shown, m_quests.chapterName());
    m_game.engine.tweens.call(
        newArea ? areaStays : chapterStays,
        [this, shown = Ref(*shown), goOn] {
            if (!shown || m_popup.root() != shown.get()) return;
            m_popup.close();
            goOn();
        },
        this);
}
