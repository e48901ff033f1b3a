#pragma once

#include "net/protocol/Protocol.h"

#include <functional>

// The player's state as the server keeps it, and proofs of who the player is.
namespace Protocol {

// The whiteboard's values with their keys, in the whiteboard's order. There are thousands, and they are
// copied within one frame. So all keys share one string, and all values one vector.
class Values {
public:
    Values() = default;
    Values(std::initializer_list<std::pair<std::string_view, Int>> values) {
        for (const auto& [key, value] : values) add(key, value);
    }
    void add(std::string_view key, Int value) {
        m_keys += key;
        m_values.emplace_back(m_keys.size(), value);
    }
    void reserve(std::size_t count) {
        m_keys.reserve(count * 24);
        m_values.reserve(count);
    }
    void each(const std::function<void(std::string_view key, Int value)>& call) const {
        std::size_t begin = 0;
        for (const auto& [end, value] : m_values) {
            call(std::string_view(m_keys).substr(begin, end - begin), value);
            begin = end;
        }
    }
    [[nodiscard]] std::size_t size() const { return m_values.size(); }

private:
    std::string m_keys;                                 // all keys, one behind the other
    std::vector<std::pair<std::size_t, Int>> m_values;  // each with the end of its key in m_keys
};

struct GameData {
    Int version = 1;
    Text installId, boPlayerId, playerName, sealName, flowerName;
    bool appleSignedIn = false;
    std::optional<Values> whiteBoard;
    PROTOCOL_PART(
        GameData, version, installId, boPlayerId, playerName, sealName, flowerName, appleSignedIn, whiteBoard)
};

// Proofs that the player has signed in to another service.
struct GameCenterAuth {
    Text publicKeyUrl, playerId, bundleId;
    std::uint64_t timestamp = 0;
    Text salt, signature;
    PROTOCOL_PART(GameCenterAuth, publicKeyUrl, playerId, bundleId, timestamp, salt, signature)
};
struct GAID {
    Text id, sig;
    PROTOCOL_PART(GAID, id, sig)
};
struct AppleSigninInfo {
    Text playerId, appleJwt;
    PROTOCOL_PART(AppleSigninInfo, playerId, appleJwt)
};

struct RequestSetGameData : RequestBase {
    std::optional<GameData> data;
    Text facebookToken, googlePlayAuth;
    std::optional<GameCenterAuth> gameCenterAuth;
    std::optional<Protocol::GAID> GAID;
    std::optional<AppleSigninInfo> AppleIdInfo;
    PROTOCOL_RECORD(RequestSetGameData, RequestBase, data, facebookToken, googlePlayAuth, gameCenterAuth,
        GAID, AppleIdInfo)
};

// The server has another state for this player. This reply, like the two below it, can come together with the
// reply to any request.
struct ReplySetGameDataConflict : ReplyBase {
    std::optional<GameData> data;
    Text playerId2, playerId2Sig;
    PROTOCOL_RECORD(ReplySetGameDataConflict, ReplyBase, data, playerId2, playerId2Sig)
};
struct ReplyForceGameDataUpdate : ReplyBase {
    std::optional<GameData> data;
    PROTOCOL_RECORD(ReplyForceGameDataUpdate, ReplyBase, data)
};
struct Base64 {
    Bytes bytes;
};
struct ReplySaveFile : ReplyBase {
    Text name;
    std::optional<Base64> data;
    PROTOCOL_RECORD(ReplySaveFile, ReplyBase, name, data)
};

struct RequestResolveGameDataConflict : RequestBase {
    std::optional<GameData> data;
    Text playerId2, playerId2Sig;
    bool keepLocal = false;
    PROTOCOL_RECORD(RequestResolveGameDataConflict, RequestBase, data, playerId2, playerId2Sig, keepLocal)
};

struct RequestDisconnectAccount : RequestBase {
    Text facebookId;
    PROTOCOL_RECORD(RequestDisconnectAccount, RequestBase, facebookId)
};

}  // namespace Protocol
