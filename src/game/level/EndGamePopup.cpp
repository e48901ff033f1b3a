#include "level/EndGamePopup.h"

using enum EndGamePopupResultEventArg::Action;

void EndGamePopup::Show(std::string_view key) {
    open(key,
        {{"ButtonClose", [this] { OnResult({Close}); }}, {"ButtonPlay", [this] { OnResult({EndGame}); }}});
}
