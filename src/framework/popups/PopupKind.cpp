#include "popups/PopupKind.h"

#include "popups/PopupID.h"

#define POPUP_KIND(name, number, kind)                                                                       \
    case PopupID::name: return PopupKind::kind;
PopupKind popupKindOf(PopupID id) {
    switch (id) { POPUP_IDS(POPUP_KIND) }
    return PopupKind::answer;
}
