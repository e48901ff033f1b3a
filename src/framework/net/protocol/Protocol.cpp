/*
 * Turns a batch of requests into JSON bytes, and the bytes of an answer back into reply records.
 * Both directions share one style, whose type tags come from the tables that PROTOCOL_CLASS fills.
 * Reading parses, filters the list of replies, then builds the records; a DataError on the way is
 * thrown again with its message passed through withoutSignatures.
 */
#include "base/Log.h"
#include "net/protocol/ProtocolJson.h"

namespace Protocol {

PROTOCOL_CLASS(RequestBase)
PROTOCOL_CLASS(RequestSigned)
PROTOCOL_CLASS(ReplyBase)

TypeTags& types() {
    // Made on first use, because the PROTOCOL_CLASS objects of other sources may be initialised
    // before anything in this one.
    static TypeTags all("Protocol.", ", Protocol");
    return all;
}

std::set<std::string_view>& classNames() {
    static std::set<std::string_view> all;
    return all;
}

namespace {

RecordStyle style() { return {.leaveOutDefaults = true, .leaveOutNulls = true, .tags = &types()}; }

// A newer server may send replies that are unknown here. They are dropped, so that the others can still
// be read.
void dropUnknownReplies(Json& document) {
    if (!document.is_object() || !document.contains("replies") || !document["replies"].is_array()) return;
    std::erase_if(document["replies"].get_ref<Json::array_t&>(), [](const Json& reply) {
        const auto tag = reply.is_object() ? reply.find("$type") : reply.end();
        // Entries without a text as tag stay: readValue reads an untagged object as a plain
        // ReplyBase and judges the rest.
        if (tag == reply.end() || !tag->is_string()) return false;
        const std::string_view type = tag->get_ref<const std::string&>();
        const std::string_view name = type.substr(0, type.find(','));
        if (classNames().contains(name)) return false;
        logError("Unknown reply from server: {}", name);
        return true;
    });
}

}  // namespace

Bytes ToBytes(const Request& request) {
    const RecordStyle how = style();
    // Invalid UTF-8, say in a player's name, is replaced; by default dump() would throw.
    const std::string text =
        RecordWriter{how}.write(request).dump(-1, ' ', false, Json::error_handler_t::replace);
    return {text.begin(), text.end()};
}

Reply FromBytes(std::span<const std::uint8_t> bytes) {
    try {
        Json document = parseJson(textOf(bytes), "reply");
        if (document.is_null()) throw DataError("Reply from server can't be parsed.");
        dropUnknownReplies(document);
        return recordFrom<Reply>(document, "reply", style());
    } catch (const DataError& error) {
        throw DataError(withoutSignatures(error.what()));
    }
}

std::string withoutSignatures(std::string_view json) {
    std::string text(json);
    for (const std::string_view name : {"playerIdSig", "playerId2Sig", "sig"})
        for (std::size_t at = 0; (at = text.find(name, at)) != text.npos;) {
            at += name.size();
            // Skips backslashes, too: if the JSON is itself a text inside JSON, its quotes are escaped.
            const std::size_t value = text.find_first_not_of("\\\": \t\r\n", at);
            // A colon must stand between name and value, so the `sig` in "design" is passed over.
            if (value == text.npos || text.find(':', at) > value) continue;
            // In {"sig":"abc"} the value starts at 8 and its quote is at 11, so 3 characters
            // become "...". Without a closing quote, all the rest goes.
            text.replace(value, std::min(text.find('"', value), text.size()) - value, "...");
        }
    return text;
}

}  // namespace Protocol
