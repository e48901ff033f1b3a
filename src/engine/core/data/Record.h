#pragma once

#include "data/RecordReader.h"
#include "data/RecordWriter.h"

#include <map>

// A record lists its members once, in a table, and is read and written from it (serialisation):
//
//     struct Cell {
//         int type = 0;
//         std::vector<int> layers;
//         RECORD(Cell, type, layers)
//     };
//     Level level = readRecord<Level>(text, "level 7");
//     std::string text = writeRecord(level, {.leaveOutDefaults = true});
//
// Where a member has another name in the file, or a value that is left out when writing, the table is
// written out:
//
//         static constexpr auto record() {
//             return fields(field(&Cell::m_type, "type", 0), field(&Cell::layers, "layers"));
//         }

template <class T>
TypeTags& TypeTags::add(std::string tag) {
    m_entries.push_back({std::move(tag), &typeid(T),
        [](const Json& json, const RecordReader& reader) {
            auto record = std::make_shared<T>();
            reader.read(json, *record);
            return record;
        },
        [](const TaggedRecord& record, Json& object, const RecordWriter& writer) {
            writer.writeInto(object, dynamic_cast<const T&>(record));
        }});
    return *this;
}

// Throws DataError when anything doesn't fit; the caller's old value then stays as it was.
template <class T>
T recordFrom(const Json& json, std::string_view source, const RecordStyle& style = {}) {
    T value{};
    RecordReader{style, source}.read(json, value);
    return value;
}
template <class T>
T readRecord(std::string_view text, std::string_view source, const RecordStyle& style = {}) {
    return recordFrom<T>(parseJson(text, source), source, style);
}

template <class T>
std::string writeRecord(const T& value, const RecordStyle& style = {}) {
    return RecordWriter{style}.write(value).dump(style.indent);
}
