/*
 * Shows two popups in turn through the same owned popup. The button of the first takes the reward,
 * which also tells whether a new area opens, and leads on to the announcement. The announcement
 * ends by its button or by a timer, and both ways open the next chapter.
 */
#include "quests/ChapterEnd.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "meta/IslandsMapPopup.h"
#include "meta/MetaGame.h"
#include "player/LivesGenerator.h"
#include "quests/QuestsManager.h"
#include "text/Text.h"
#include "ui/Text.h"
#include "widgets/Goods.h"
#include "widgets/LTAnimation.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

#include <fmt/format.h>

void ChapterEnd::show() {
    const auto take = [this] {
        // announce chooses the camera move, the popup and its time by this value, so the reward
        // must be taken before it runs.
        m_opensArea = m_quests.takeReward();
        return Goods::collect(m_game.assetManager, *m_popup.root());
    };
    const SceneObject* shown = m_popup.ask(m_game.assetManager, "Assets/Bundles/Quest/CanvasDayComplitedV3",
        {{"ButtonReward", [this] { announce(); }, take}});
    if (!shown) return;
    writePart(*shown, "TextName", m_quests.chapterName());
    showPart(*shown, "LivesRefilled", !m_game.feature<LivesGenerator>()->isFull());
    if (const SceneObject* places = shown->findBelow("Goods")) layOut(*places);
}

// Lays out the goods of the chapter's present: the coins in the middle, the others around them.
void ChapterEnd::layOut(const SceneObject& places) const {
    std::size_t place = 0;
    for (const auto& [good, amount] : m_quests.chapterReward()) {
        // An amount of zero or less uses up no place, and goods beyond the last place are left
        // out: amounts 5, 0 and 2 fill the first two places.
        if (amount <= 0 || place == places.children().size()) continue;
        SceneObject& holder = *places.child(place++);
        showPart(holder, "Plaque");
        const SceneObject* shown = Goods::show(m_game.assetManager, good, amount, holder);
        if (Text* text = shown ? shown->getBelow<Text>() : nullptr) text->setColour(Colour(1, 1, 1, 1));
    }
}

void ChapterEnd::announce() {
    constexpr Seconds areaStays = 7.5, chapterStays = 5;  // by then the popup has faded out, and it closes
    const auto goOn = [this] { m_quests.OpenNextChapter(); };
    // When no chapter is left, there is none to announce. The quest popup then says that the story has ended.
    if (m_quests.NoMoreQuests()) return m_quests.OpenQuest();
    const MetaGame& island = *m_game.feature<MetaGame>();
    const int area = m_game.whiteboard.valueOf(WhiteboardPredefinedId::QUEST_AREA);
    const auto place = IslandsMapPopup::placeOf(area, island.ActiveIsland());
    if (m_opensArea && place && island.camera()) island.camera()->JumpToTarget(*place);
    const auto fadeAtOnce = [this]() -> Seconds {
        auto* const fade = m_popup.root()->get<LTAnimation>();
        if (!fade) return 0;
        // The delay suits a popup that closes by itself. After a click the fade has to start
        // immediately, and its length is returned, or 0 if there is no animation.
        fade->delay = 0;
        fade->play();
        return fade->duration;
    };
    const SceneObject* shown = m_popup.ask(m_game.assetManager,
        m_opensArea ? "Assets/Bundles/popup/CanvasAreaCompleted" : "Assets/Bundles/Quest/CanvasNewDay",
        {{"ButtonClose", goOn, fadeAtOnce}});
    // Without the popup there is neither a button nor a timer, so the story has to go on from
    // here.
    if (!shown) return goOn();
    if (m_opensArea && !place)  // the area is on another island, whose picture is shown
        showPart(*shown, fmt::format("Island{}", IslandsMapPopup::islandOf(area)));
    writePart(*shown, "TextName", m_quests.chapterName());
    const int chapter = m_game.whiteboard.valueOf(WhiteboardPredefinedId::QUEST_DAY);
    writePart(*shown, "TextChapter", fillText(L::t("Chapter {0}"), chapter));
    m_game.engine.tweens.call(
        m_opensArea ? areaStays : chapterStays,
        [this, shown = Ref(*shown), goOn] {
            // The button may have ended this popup before the time is up, or another may have
            // taken its place. Going on here as well would open the next chapter twice.
            if (!shown || m_popup.root() != shown.get()) return;
            m_popup.close();
            goOn();
        },
        this);
}
