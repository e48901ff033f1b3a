#pragma once

#include "base/Log.h"
#include "data/Record.h"

#include <optional>

// Documents travel as texts within replies. "{}" means that the document here is the newest; a missing or
// empty text means that there is none.
namespace Clubs {

using DocumentText = std::optional<std::string>;

inline bool isUnchanged(const DocumentText& text) { return text == "{}"; }
inline bool isNone(const DocumentText& text) { return !text || text->empty() || text == "null"; }

// Reads a document. Gives nothing if there is none, or if it can't be read, which is logged.
template <class Document>
std::optional<Document> documentFrom(const DocumentText& text, std::string_view name) {
    if (isNone(text)) return {};
    try {
        return readRecord<Document>(*text, name);
    } catch (const DataError& error) {
        logError("{}", error.what());
        return {};
    }
}

}  // namespace Clubs
