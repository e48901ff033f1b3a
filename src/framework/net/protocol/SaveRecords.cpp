/*
 * Teaches the JSON code two types that have no field table, Values as an object of numbers and
 * Base64 as a text, and joins the save records to the tables of classes.
 */
#include "net/protocol/SaveRecords.h"

#include "data/Digest.h"
#include "net/protocol/ProtocolJson.h"

namespace Protocol {

static void readValue(const RecordReader& reader, const Json& json, Values& values) {
    if (!json.is_object()) reader.wrongKind(json, "an object");
    // add() only appends, so old entries would otherwise stay in front of the new ones.
    values = {};
    for (const auto& [key, value] : json.items()) {
        Int number = 0;
        reader.at(key).read(value, number);
        values.add(key, number);
    }
}

// Appends to the container directly: the usual way first looks whether the key is there, which takes long
// for thousands.
static Json writeValue(const RecordWriter&, const Values& values) {
    Json::object_t object;
    object.reserve(values.size());
    values.each([&](std::string_view key, Int value) {
        // Nothing here notices a key that comes twice; it would be written twice.
        object.Json::object_t::Container::emplace_back(std::string(key), value);
    });
    return object;
}

static void readValue(const RecordReader& reader, const Json& json, Base64& value) {
    std::optional<Bytes> bytes;
    if (json.is_string()) bytes = fromBase64(json.get_ref<const std::string&>());
    // Covers both a value that is no text and a text that can't be decoded; the next line needs
    // bytes to be set.
    if (!bytes) reader.fail("is no Base64");
    value.bytes = std::move(*bytes);
}
static Json writeValue(const RecordWriter&, const Base64& value) { return toBase64(value.bytes); }

PROTOCOL_CLASS(RequestSetGameData)
PROTOCOL_CLASS(ReplySetGameDataConflict)
PROTOCOL_CLASS(ReplyForceGameDataUpdate)
PROTOCOL_CLASS(ReplySaveFile)
PROTOCOL_CLASS(RequestResolveGameDataConflict)
PROTOCOL_CLASS(RequestDisconnectAccount)

}  // namespace Protocol
