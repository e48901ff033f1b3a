#pragma once

#include "club_pages/ClubPage.h"

// The page of lives that others have sent, to be taken one by one or all at once, and of other ways
// to new ones.
class ClubLivesController : public ClubPage {
protected:
    void begin() override;

private:
    void UpdateContent();
    void take(std::size_t first, int atMost);
    void watch();
};
