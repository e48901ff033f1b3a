#pragma once

#include "base/Ref.h"

enum class PopupID : int;

// Base of everybody who wants a popup to open by itself. `AutoOpenPopupID` says which one. When the
// island is idle, the popup manager clears the request and opens the popup.
class Applicant : public Tracked {
public:
    [[nodiscard]] PopupID AutoOpenPopupID() const { return m_autoOpenPopupID; }
    void SetAutoOpenPopupID(PopupID id) { m_autoOpenPopupID = id; }

private:
    PopupID m_autoOpenPopupID = {};
};
