#include "level/IntroLevelPopup.h"
#include "level/OutOfLivesPopup.h"
#include "meta/MetaGame.h"
#include "player/LivesGenerator.h"
#include "popups/OpenQuestion.h"
#include "widgets/Parts.h"

namespace {

const std::string arenaButton = "ButtonLegendary", cavernButton = "VesperCavernButton";

bool isShown(const SceneObject* display, std::string_view button) {
    const SceneObject* found = display ? display->findBelow(button) : nullptr;
    return found && found->activeSelf();
}

}  // namespace

// The ways from the island into a level. Each popup answers once. It is closed and destroyed before its
// answer is carried out.

void MetaGame::Play() {
    if (m_game.levels.NoMoreLevels() && arenaIsOpen())
        m_game.hud.press(arenaButton);
    else
        PlayRegularLevels();
}

bool MetaGame::arenaIsOpen() const { return isShown(m_display.getPanelUITransform(), arenaButton); }

void MetaGame::PlayRegularLevels() {
    if (m_game.levels.NoMoreLevels())
        createComingSoonPopup();
    else if (m_whiteboard.valueOf(WhiteboardPredefinedId::LIVES) > 0 ||
             m_game.feature<LivesGenerator>()->isInfiniteLives())
        createIntroLevelPopup();
    else
        createOutOfLivesPopup();
}

void MetaGame::createIntroLevelPopup() {
    if (m_intoLevelPopup) return;
    m_intoLevelPopup = std::make_unique<IntroLevelPopup>(m_game);
    m_intoLevelPopup->Show(CoreGameType::Regular, false);
    m_intoLevelPopup->OnResult.connect(this, &MetaGame::handleIntroLevelResult);
}

void MetaGame::handleIntroLevelResult(const IntroLevelPopupResultEventArg& result) {
    const auto popup = std::move(m_intoLevelPopup);
    if (!popup) return;
    popup->Hide();
    if (result.action == IntroLevelPopupResultEventArg::Action::Play)
        m_game.SwitchToLevel(result.selectedBoosters, result.infiniteBoosters, LevelReason::User, nullptr,
            popup->getGameType());
}

// The popup refills the lives itself and stays open, so that needs no answer here.
void MetaGame::createOutOfLivesPopup() {
    using enum OutOfLivesPopupResultEventArg::Action;
    if (auto* popup = m_outOfLivesPopup.make<OutOfLivesPopup>(
            {{Retry, [this] { PlayRegularLevels(); }}, {Close}}, m_game))
        popup->Show();
}

// Says whether levels or quests have run out for now, and leads to what is left.
void MetaGame::createComingSoonPopup() {
    const auto ask = [this](std::string_view key, std::vector<OwnedPopup::ButtonAnswer> answers) {
        answers.push_back({"ButtonLA", [this] { m_game.hud.press(arenaButton); }});
        answers.push_back({"ButtonCavern", [this] { m_game.hud.press(cavernButton); }});
        answers.push_back({"ButtonClose"});
        SceneObject* const shown = m_comingSoonPopup.ask(m_assetManager, key, std::move(answers));
        if (!shown) return;
        const auto isSo = [this, none = m_game.levels.NoMoreLevels()] {
            return m_game.levels.NoMoreLevels() == none;  // new ones may come while he reads
        };
        OpenQuestion::on(*shown, isSo, [this] { m_comingSoonPopup.close(); });
        showPart(*shown, "ButtonLA", arenaIsOpen());
        showPart(*shown, "ButtonCavern", isShown(m_display.getPanelUITransform(), cavernButton));
    };
    if (!m_game.levels.NoMoreLevels())
        ask("Assets/Bundles/popup/MoreQuestComingSoonLegendary", {{"ButtonCG", [this] { Play(); }}});
    else if (NoMoreQuests && !NoMoreQuests())
        ask("Assets/Bundles/popup/MoreLevelsComingSoonLegendary", {{"ButtonCG", OpenQuests}});
    else
        ask("Assets/Bundles/popup/MoreQuest&LevelsComingSoonLegendary", {});
}
