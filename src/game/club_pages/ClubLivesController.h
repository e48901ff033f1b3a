#pragma once

#include "club_pages/ClubPage.h"

// The page with the lives that others have sent. The player takes them one by one or all at once. The page
// also leads to other ways to get lives.
class ClubLivesController : public ClubPage {
protected:
    void begin() override;

private:
    void UpdateContent();
    void take(std::size_t first, int atMost);
    void watch();
};
