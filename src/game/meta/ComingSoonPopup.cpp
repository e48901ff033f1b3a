#include "meta/ComingSoonPopup.h"

#include "content/AssetKeys.h"

void ComingSoonPopup::Show() {
    open(MORE_LEVELS_COMING_SOON,
        {{"ButtonClose", [this] { OnResult({ComingSoonPopupResultEventArg::Action::Close}); }}});
}
