#pragma once

#include "net/protocol/SaveRecords.h"
#include "player/Whiteboard.h"

#include <memory>

// The player's state as the server keeps it.
Protocol::GameData gameDataOf(const Whiteboard& whiteboard, const std::string& installId);

namespace WhiteboardUtils {
// A state of its own, which a save puts into the file of the player's.
std::unique_ptr<Whiteboard> CreateWhiteboardFromDictionary(
    const Protocol::GameData& data, Path folder, CrashReports& crashes);
}  // namespace WhiteboardUtils
