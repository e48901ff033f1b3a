// What the player does while a level runs, and what lies over the board.

#include "Engine.h"
#include "content/AssetManager.h"
#include "level/LevelManager.h"
#include "level/WonAnimationSequence.h"
#include "platform/AudioManager.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

#include <cmath>

using enum WhiteboardPredefinedId;

namespace {

// Some places of later islands borrow a tune from another place. The tunes are chosen so that each is heard
// in about as many levels as any other, and none in two places in a row.
std::string tuneOf(std::string_view place) {
    constexpr std::pair<std::string_view, std::string_view> borrowed[] = {{"bay", "falls"},
        {"evening", "meadow"}, {"wreck", "fog"}, {"dunes", "lagoon"}, {"cape", "falls"},
        {"orchard", "jungle"}, {"salt", "lagoon"}, {"terraces", "market"}, {"thunder", "stones"},
        {"rainbow", "reef"}};
    for (const auto& [here, from] : borrowed)
        if (here == place) place = from;
    return fmt::format("level-{}", place);
}

// Hard levels are the ones that are played again and again, so they have two tunes, which take turns.
std::string tuneOf(const Levels& levels, int level) {
    if (levels.getCurrentLevelDifficulty(level) == 0) return tuneOf(Levels::placeOf(level));
    int hard = 0;
    for (int each = 1; each <= level; ++each) hard += levels.getCurrentLevelDifficulty(each) > 0;
    return hard % 2 == 1 ? "level-hard" : "level-hard-evening";
}

}  // namespace

void LevelManager::gameClick(int x, int y) {
    m_earlyTap.reset();
    if (const GameClickHandler handler = m_onGameClick) {
        // The handler is called through a copy, because the call may replace `m_onGameClick`.
        if (boardView()->pacer().takesTouches()) handler(x, y);
        return;
    }
    if (m_blockClick || (m_starting && !m_tools->awaitsTool())) return;
    const Vec2 cell{static_cast<float>(x), static_cast<float>(y)};
    if (m_tools->awaitsTool() || !tap(cell)) keepEarlyTap(cell);
}

bool LevelManager::tap(Vec2 cell) {
    m_tapTaken = false;
    if (boardView()->pacer().takesTouches()) board()->click(cell);
    return m_tapTaken;
}

bool LevelManager::isPlaying() const {
    return board() && !m_onGameClick && !m_blockClick && !HasOpenPopup() && !board()->IsGameFinished() &&
           !board()->goals().IsAllGoalsCompleted() && board()->turns().canMove();
}

// Quick players tap the next tile before the board is ready. The tap is kept for that tile, even if
// it has fallen meanwhile.
void LevelManager::keepEarlyTap(Vec2 cell) {
    const Slot* slot = board()->grid().at(cell);
    if (!isPlaying() || !slot || !slot->m_filledWith) return;
    const Piece& tile = *slot->m_filledWith;
    m_earlyTap = {&tile, tile.m_type, m_tools->awaitsTool()};
    expectTapSoon(*m_earlyTap);
    tryEarlyTapSoon();
}

// Whether the player sees that a tap on the tile does something: it is a power-up or one of a group, and lies
// still. What has yet to fall into its place isn't what he taps.
static bool isSeenToAnswer(const DrawnBoard& view, const Piece& tile) {
    const auto liesStill = [&view](const Slot* place) {
        constexpr float nearly = 0.15f;  // in cells: a tile that has just landed still bounces
        const SceneObject* const object = view.find(place->m_filledWith->m_sprite);
        if (!object) return false;
        const Vec2 seen = view.drawParams().localToBoardSpace(object->position());
        return std::hypot(seen.x - place->m_coord.x, seen.y - place->m_coord.y) < nearly;
    };
    Slot* const slot = tile.m_inSlot;
    if (!slot || slot->m_filledWith != &tile || !liesStill(slot)) return false;
    return isPowerUp(tile.m_type) ||
           (tile.isBall() && std::ranges::count_if(slot->checkAndQuorb1(), liesStill) > 1);
}

// An early tap waits 0.3 seconds for the board, or three frames on a slow machine.
static Seconds waitsUntil(const Clock& clock) { return clock.game() + std::max(0.3, 3 * clock.frame()); }

// While other tiles move, a group that lies still is waited for. After two seconds nobody expects it any more.
void LevelManager::expectTapSoon(EarlyTap& early) const {
    constexpr Seconds patience = 2;
    const Clock& clock = m_game.engine.clock;
    early.armed = board()->boosters().active();
    early.until = isSeenToAnswer(*boardView(), *early.tile) ? clock.game() + patience : waitsUntil(clock);
}

void LevelManager::tryEarlyTap() {
    if (!m_earlyTap) return;
    EarlyTap& early = *m_earlyTap;
    const Slot* slot = isPlaying() ? early.tile->m_inSlot : nullptr;
    const bool isThere = slot && slot->m_filledWith == early.tile && early.tile->m_type == early.type;
    if (!isThere) return m_earlyTap.reset();
    if (early.forTool && m_tools->awaitsTool()) return tryEarlyTapSoon();
    if (std::exchange(early.forTool, false)) {
        if (!board()->boosters().active()) return m_earlyTap.reset();  // the tool wasn't armed after all
        expectTapSoon(early);
    }
    m_playDraw->tapWaits();
    // A strike takes longer than a tap waits, and so do animals that walk after a move.
    const BoardTimes& times = board()->times();
    if (times.m_boosterActivatedTimeStamp > times.m_time || board()->elementHoldsTaps())
        early.until = std::max(early.until, waitsUntil(m_game.engine.clock));
    const bool stillMeant = board()->boosters().active() == early.armed &&
                            !board()->hints().reshuffling() &&  // mixed tiles lie elsewhere
                            m_game.engine.clock.game() <= early.until;
    if (!stillMeant || tap(slot->m_coord)) return m_earlyTap.reset();
    tryEarlyTapSoon();
}

void LevelManager::tryEarlyTapSoon() {
    Tweens& tweens = m_game.engine.tweens;
    tweens.cancel(m_nextTry);
    m_nextTry = tweens.call(
        0, [this] { tryEarlyTap(); }, m_levelUI.get());
}

bool LevelManager::HasOpenPopup() const {
    return m_loss.HasOpenPopup() || (m_tools && m_tools->HasOpenPopup()) || !m_game.popups.IsEmpty() ||
           !m_game.engine.presses.on();
}

bool LevelManager::boardRests() const {
    return board() && !m_starting && !m_blockClick && !HasOpenPopup() &&
           boardView()->pacer().takesTouches() && board()->isSlotIdle();
}

// ---- Points of events ---------------------------------------------------------------------------

int LevelManager::onPowerUpExplode(EPieceType powerUp) {
    int points = 0;
    m_game.levelMoments.powerUpExploded(powerUp, points);
    return points;
}

int LevelManager::OnRainbowExplode() {
    int points = 0;
    m_game.levelMoments.pearlExploded(points);
    return points;
}

// ---- Popups -------------------------------------------------------------------------------------

SceneObject* LevelManager::openPopup(std::string_view key) {
    SceneObject* popup = m_assetManager.OpenPopup(key);
    if (!popup) return nullptr;
    m_popups.emplace_back(*popup);
    for (PopupController* controller : popup->getAllBelow<PopupController>()) controller->AddListener(*this);
    return popup;
}

void LevelManager::closePopups() {
    if (m_tools) m_tools->closePopup();
    for (const Ref<SceneObject>& popup : std::exchange(m_popups, {}))
        if (popup) m_assetManager.ClosePopup(popup->name(), *popup);
}

void LevelManager::handleOpenPopup(const std::string&) {
    ++m_opensPopupsCount;
    if (m_tools) m_tools->forgetPress();
    m_blockClick = true;
}

void LevelManager::handleClosePopup(const std::string& name) {
    // A popup may close without having reported that it opened.
    m_opensPopupsCount = std::max(m_opensPopupsCount - 1, 0);
    m_blockClick = m_opensPopupsCount > 0;
    if (name.find("CanvasLoadingBetweenLevels") == name.npos) return;
    m_LoadingBetweenLevels = false;
    std::string music(m_kind->music);
    if (music.empty()) music = tuneOf(m_game.levels, GetCurrentLevel());
    m_game.feature<AudioManager>()->switchBgMusic(music);
}

// ---- Buttons ------------------------------------------------------------------------------------

// Explains Pip's shell. In the first level with the shell nothing fills it yet, so the text speaks of the
// next levels.
static void tellOfShell(LevelManager& level) {
    const SceneObject* popup = level.openPopup("Assets/Bundles/Quest/TutorialBlocker/CanvasDetonateRainbow");
    if (!popup || level.board()->powerUps().getChibiFillByType(EPieceType::DIAMOND_5) > 0) return;
    popup->find<Text>("Panel/Text")
        ->setText(L::t("In the next levels, rockets and bombs fill Pip's shell. When it is full, you get a "
                       "Rainbow Pearl!"));
}

void LevelManager::handleButtonClicked(const std::string& buttonName) {
    if (buttonName == "SkipButton") return handleSkipClick();
    if (!board() || board()->IsGameFinished()) return;
    if (buttonName == "OutButton") {
        m_settings->close();  // otherwise the settings would lie below the popup's counters
        m_loss.onOutButton();
    }
    if (buttonName == "ButtonChibi") tellOfShell(*this);
    if (buttonName == "ButtonSettings") {
        m_earlyTap.reset();  // it would close the menu again
        if (!m_tools->stepBack() && !m_starting) m_settings->onSettingsClick();
    }
    // A lesson that asks for a tap on the board would see it spent on a tool.
    const bool lessonLeads = m_onGameClick && !m_tools->nextIsFree;
    if (lessonLeads) return;
    tryEarlyTap();  // a tap that still waits came before the press
    if (buttonName == "BoosterHolder04") m_tools->handleShovelClick();
    if (buttonName == "BoosterHolder05") m_tools->handleLegendaryShovelClick();
}

// ---- Notes over the board -----------------------------------------------------------------------

void LevelManager::showNote(std::string_view name, float delay, float duration, std::function<void()> onEnd) {
    Tweens& tweens = m_game.engine.tweens;
    const Ref<SceneObject> note = m_levelUI->find(name);
    const auto show = [note](bool shown) {
        if (note) note->setActive(shown);
    };
    tweens.call(
        delay, [show] { show(true); }, m_levelUI.get());
    tweens.call(
        delay + duration,
        [show, onEnd = std::move(onEnd)] {
            show(false);
            if (onEnd) onEnd();
        },
        m_levelUI.get());
}

void LevelManager::ActivateNoMovesObject(float delay, float duration) {
    showNote("NoMoves", delay, duration);
}

void LevelManager::ActivateReshuffleObject(float delay, float duration) {
    m_game.feature<AudioManager>()->getSoundsProvider().PlayDelayedSound(SOUND_EVENTS_RESHUFFLE, delay);
    showNote("Reshuffle", delay, duration);
}

void LevelManager::ActivateNoSwitchObject(float delay, float duration) {
    showNote("NoSwitches", delay, duration, [this] { m_loss.onGameOver(); });
}
