/*
 * Shows the question before quitting and passes the choice on through OnResult. The buttons only
 * report; closing is left to whoever listens.
 */
#include "ui/QuitPopup.h"

#include "content/AssetKeys.h"
#include "content/CanvasSetup.h"

using enum QuitPopupResultEventArg::Action;

void QuitPopup::Show() {
    if (SceneObject* shown = open(QUIT_POPUP,
            {{"ButtonYes", [this] { OnResult({Yes}); }}, {"ButtonNo", [this] { OnResult({No}); }}}))
        SetCanvasRenderCamera(*shown);  // whatever else is on the screen
}
