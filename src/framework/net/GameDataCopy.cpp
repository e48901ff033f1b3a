/*
 * Turns the player's state into the server's record and back. The whiteboard's items travel as
 * pairs of key and number, the three names as fields of their own. The install id goes out but
 * isn't read on the way back.
 */
#include "net/GameDataCopy.h"

#include "player/BackOffice.h"

Protocol::GameData gameDataOf(const Whiteboard& whiteboard, const std::string& installId) {
    Protocol::GameData data;
    data.installId = installId;
    data.boPlayerId = Utils::GetBOPlayerId(whiteboard);
    data.playerName = whiteboard.PlayerName;
    data.sealName = whiteboard.SealName;
    data.flowerName = whiteboard.FlowerName;
    Protocol::Values& values = data.whiteBoard.emplace();
    values.reserve(whiteboard.GetItems().size());
    for (const auto& [key, entry] : whiteboard.GetItems()) values.add(key, entry->Value());
    return data;
}

std::unique_ptr<Whiteboard> WhiteboardUtils::CreateWhiteboardFromDictionary(
    const Protocol::GameData& data, Path folder, CrashReports& crashes) {
    auto whiteboard = std::make_unique<Whiteboard>(std::move(folder), crashes);
    if (data.whiteBoard)
        data.whiteBoard->each(
            [&](std::string_view key, int value) { whiteboard->SetKeyValue(std::string(key), value); });
    // A name that the record lacks becomes empty. Without a whiteBoard, the new state gets no
    // values from the record.
    whiteboard->PlayerName = data.playerName.value_or("");
    whiteboard->SealName = data.sealName.value_or("");
    whiteboard->FlowerName = data.flowerName.value_or("");
    return whiteboard;
}
