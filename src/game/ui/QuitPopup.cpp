/*
 * Asks whether to quit and reports the answer through OnResult, leaving the quitting to its
 * listener. The island's own UI is hidden before the popup opens and returns only in Hide.
 */
#include "ui/QuitPopup.h"

#include "app/Game.h"
#include "content/AssetKeys.h"
#include "meta/CanvasSetup.h"
#include "meta/MetaGame.h"

using enum QuitPopupResultEventArg::Action;

namespace {
MetaGame* island() { return Game::instance ? Game::instance->metaGameManager.get() : nullptr; }
}  // namespace

void QuitPopup::Show() {
    if (island()) island()->ForceHideMetaUI();
    if (SceneObject* shown = open(QUIT_POPUP,
            {{"ButtonYes", [this] { OnResult({Yes}); }}, {"ButtonNo", [this] { OnResult({No}); }}}))
        SetCanvasRenderCamera(*shown);  // whatever else is on the screen
}

void QuitPopup::Hide() {
    IPopup::Hide();
    if (island()) island()->ForceShowMetaUI();
}
