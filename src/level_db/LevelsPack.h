#pragma once

#include "LevelsDb.h"
#include "Uploads.h"
#include "refill/EmitController.h"
#include "time/Routine.h"

// The zip of levels that players' games download.

// Shows how far the publishing has got.
class PublishingView {
public:
    virtual ~PublishingView() = default;
    virtual void DisplayProgressBar(const std::string& title, const std::string& message, float part) = 0;
    virtual void ClearProgressBar() = 0;
    virtual void ShowMessagePopup(const std::string& title, const std::string& message) = 0;
    // Players have levels that this database doesn't know, as after ./publish. Asks whether they may be
    // replaced. Whoever says yes publishes again, with this checksum as `mayReplace`.
    virtual void AskToReplace(std::uint32_t pack) = 0;
};

// Publishes all levels that are marked for it in the production database. It works step by step, one in each
// frame, and shows its progress in `view`. The zip stays in `root`/published. Without `emitOrder` nothing is
// published. `levels` and `view` have to outlive the routine.
//
// The zip's number is above all that players may have: the last ones of the database and the content
// server, and the one that came with the program (`shipped`).
//
// Levels that somebody else has brought to players stay, unless `mayReplace` is their zip's checksum. Nobody
// gets fewer levels than before.
Routine UploadLatestLevelsIntoServer(LevelsDb& levels, UploadServer server, PublishingView& view,
    std::optional<LevelsEmitOrder> emitOrder, int shipped, Path root, std::uint32_t mayReplace = 0);

std::string publishingDate(std::time_t at = std::time(nullptr));  // "3_7_2021" is the 7th of March
