#pragma once

#include "data/Record.h"
#include "net/protocol/Protocol.h"

#include <set>

// Makes records readable and writable. Only the sources of records include this.
namespace Protocol {

TypeTags& types();  // all classes of records; each is added before main() begins
std::set<std::string_view>& classNames();

template <class T>
bool join() {
    types().add<Boxed<T>>(std::string(T::className()));
    classNames().insert(T::className());
    return true;
}

#define PROTOCOL_CLASS(Class)                                                                                \
    std::string_view Class::className() { return #Class; }                                                   \
    [[maybe_unused]] static const bool joined##Class = join<Class>();

// JSON names a record's class only if that isn't Base itself. So an object without a class is read as a Base.
template <class Base>
void readValue(const RecordReader& reader, const Json& json, Any<Base>& value) {
    if (json.is_object() && !reader.find(json, reader.style.tagName)) {
        Base record;
        reader.readRecord(json, record);
        value = std::move(record);
    } else {
        value = Any<Base>(std::dynamic_pointer_cast<const Box>(reader.readTagged(json)));
        if (!value) reader.fail("is of a class that doesn't belong here");
    }
}
template <class Base>
Json writeValue(const RecordWriter& writer, const Any<Base>& value) {
    return value.className() == Base::className() ? writer.write(*value) : writer.writeTagged(value.box());
}

}  // namespace Protocol
