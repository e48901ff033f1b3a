/*
 * Registers the popups' components by name. The strings are what templates look them up by, so a
 * renamed class must keep its string or its templates no longer find it.
 */
#include "ui/PopupComponents.h"

#include "ui/ButtonForwarder.h"
#include "ui/ClickButton.h"
#include "ui/LocalizationTextComponent.h"
#include "ui/PopupCloseCtrl.h"
#include "ui/PopupController.h"

void addPopupComponents(ComponentTypes& types) {
    types.add<ButtonForwarder>("ButtonForwarder");
    types.add<ClickButton>("ClickButton");
    types.add<ExplicitTextComponent>("ExplicitTextComponent");
    types.add<LocalizationTextComponent>("LocalizationTextComponent");
    types.add<LTAnimation>("LTAnimation");
    types.add<PopupCloseCtrl>("PopupCloseCtrl");
    types.add<PopupController>("PopupController");
}
