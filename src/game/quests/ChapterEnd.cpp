#include "quests/ChapterEnd.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "gifts/Goods.h"
#include "quests/QuestsManager.h"
#include "text/Text.h"
#include "ui/Text.h"

void ChapterEnd::show() {
    const SceneObject* shown = m_popup.ask(m_game.assetManager, "Assets/Bundles/Quest/CanvasDayComplitedV3",
        {{"ButtonReward", [this] { announce(m_quests.takeReward()); }}});
    SceneObject* const goods = shown ? shown->findBelow("Goods") : nullptr;
    if (!goods) return;
    for (const auto& [good, amount] : m_quests.chapterReward())
        if (amount > 0) Goods::show(m_game.assetManager, good, amount, *goods);
}

void ChapterEnd::announce(bool newArea) {
    constexpr Seconds areaStays = 7.5, chapterStays = 5;
    const auto goOn = [this] { m_quests.OpenNextChapter(); };
    const SceneObject* shown = m_popup.ask(m_game.assetManager,
        newArea ? "Assets/Bundles/popup/CanvasAreaCompleted" : "Assets/Bundles/Quest/CanvasNewDay",
        {{"ButtonClose", goOn}});
    if (!shown) return goOn();
    const SceneObject* name = shown->findBelow("TextName");
    if (Text* text = name ? name->get<Text>() : nullptr) text->setText(m_quests.chapterName());
    m_game.engine.tweens.call(
        newArea ? areaStays : chapterStays,
        [this, shown = Ref(*shown), goOn] {
            if (!shown || m_popup.root() != shown.get()) return;
            m_popup.close();
            goOn();
        },
        this);
}
