#pragma once

#include "net/protocol/SaveRecords.h"
#include "player/Whiteboard.h"

#include <memory>

// The player's state as the server keeps it.
Protocol::GameData gameDataOf(const Whiteboard& whiteboard, const std::string& installId);

namespace WhiteboardUtils {
// Makes a state from the server's copy, apart from the player's own one. Saving it replaces the file of the
// player's own state.
std::unique_ptr<Whiteboard> CreateWhiteboardFromDictionary(
    const Protocol::GameData& data, Path folder, CrashReports& crashes);
}  // namespace WhiteboardUtils
