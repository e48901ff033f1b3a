#include "base/Log.h"
#include "net/protocol/ProtocolJson.h"

namespace Protocol {

PROTOCOL_CLASS(RequestBase)
PROTOCOL_CLASS(RequestSigned)
PROTOCOL_CLASS(ReplyBase)

TypeTags& types() {
    static TypeTags all("Protocol.", ", Protocol");
    return all;
}

namespace {

RecordStyle style() { return {.leaveOutDefaults = true, .leaveOutNulls = true, .tags = &types()}; }

// One reply that can't be read, as a newer server may send it, costs none of the others.
Reply readReply(Json document) {
    Json replies = Json::array();
    if (document.is_object() && document.contains("replies") && document["replies"].is_array())
        replies.swap(document["replies"]);
    Reply read = recordFrom<Reply>(document, "reply", style());
    for (const Json& each : replies) try {
            read.replies.push_back(recordFrom<Any<ReplyBase>>(each, "reply", style()));
        } catch (const DataError& error) {
            logError("A reply of the server can't be read: {}", withoutSignatures(error.what()));
        }
    return read;
}

}  // namespace

Bytes ToBytes(const Request& request) {
    const RecordStyle how = style();
    const std::string text =
        RecordWriter{how}.write(request).dump(-1, ' ', false, Json::error_handler_t::replace);
    return {text.begin(), text.end()};
}

Reply FromBytes(std::span<const std::uint8_t> bytes) {
    try {
        const Json document = parseJson(textOf(bytes), "reply");
        if (document.is_null()) throw DataError("Reply from server can't be parsed.");
        return readReply(document);
    } catch (const DataError& error) {
        // The parser ends its message with the piece of text at which it stopped.
        const std::string_view message = error.what();
        throw DataError(withoutSignatures(message.substr(0, message.find("; last read"))));
    }
}

std::string withoutSignatures(std::string_view json) {
    std::string text(json);
    for (const std::string_view name : {"playerIdSig", "playerId2Sig", "sig"})
        for (std::size_t at = 0; (at = text.find(name, at)) != text.npos;) {
            at += name.size();
            // A document inside a text has its quotes escaped.
            const std::size_t value = text.find_first_not_of("\\\": \t\r\n", at);
            if (value == text.npos || text.find(':', at) > value) continue;
            text.replace(value, std::min(text.find('"', value), text.size()) - value, "...");
        }
    return text;
}

}  // namespace Protocol
