#include "level/EndGamePopup.h"

#include "Game.h"
#include "content/AssetKeys.h"

using enum EndGamePopupResultEventArg::Action;

void EndGamePopup::Show(CoreGameType gameType) {
    const Game& game = *Game::instance;
    const int level = game.whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL);
    open(gameType == CoreGameType::Legendary
             ? END_GAME_LEGENDARY_POPUP
             : END_GAME_POPUP[static_cast<std::size_t>(game.getCurrentLevelDifficulty(level))],
        {{"ButtonClose", [this] { OnResult({Close}); }}, {"ButtonPlay", [this] { OnResult({EndGame}); }}});
}
