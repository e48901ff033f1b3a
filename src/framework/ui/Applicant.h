#pragma once

#include "base/Ref.h"

enum class PopupID : int;

// Base of those who want a popup to open by itself. They say which; the popup manager opens it when the island is idle
// and takes the request back.
class Applicant : public Tracked {
public:
    [[nodiscard]] PopupID AutoOpenPopupID() const { return m_autoOpenPopupID; }
    void SetAutoOpenPopupID(PopupID id) { m_autoOpenPopupID = id; }

private:
    PopupID m_autoOpenPopupID = {};
};
