/*
 * Holds the parts of reading and writing records that don't depend on the record's type: error
 * messages, member lookup and type tags. Reading a tagged record finds its tag in the style's list
 * and hands the object to that entry's read function; writing finds the entry by the object's
 * type. Both need style.tags to be set.
 */
#include "data/Record.h"

#include "data/SecretFile.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>

namespace {

bool sameName(std::string_view a, std::string_view b, bool anyCase) {
    if (!anyCase) return a == b;
    // The casts matter because std::tolower is undefined for negative char values.
    return std::ranges::equal(a, b, [](char x, char y) {
        return std::tolower(static_cast<unsigned char>(x)) == std::tolower(static_cast<unsigned char>(y));
    });
}

}  // namespace

std::string RecordReader::place() const {
    // Builds the path from the root down, for example "level 7: layers[2].type". Only the root's
    // direct members get the colon.
    if (!above) return std::string(source);
    const std::string before = above->place();
    if (member.empty()) return fmt::format("{}[{}]", before, index);
    return fmt::format("{}{}{}", before, above->above ? "." : ": ", member);
}

void RecordReader::fail(std::string_view problem) const {
    throw DataError(fmt::format("{} {}", place(), problem));
}

void RecordReader::wrongKind(const Json& json, std::string_view expected) const {
    // For this context the message leaves out the value, which would otherwise be quoted below.
    if (dynamic_cast<const SecretFile*>(style.context))
        fail(fmt::format("is something else, where {} belongs", expected));
    // With the replace handler, invalid UTF-8 doesn't make dump() throw in place of the intended
    // error.
    std::string value = json.dump(-1, ' ', false, Json::error_handler_t::replace);
    if (value.size() > 40) value = value.substr(0, 40) + "...";
    fail(fmt::format("is {}, where {} belongs", value, expected));
}

void RecordReader::wrongLength(const Json& json, std::size_t expected) const {
    wrongKind(json, fmt::format("a list of {}", expected));
}

const Json* RecordReader::find(const Json& object, std::string_view name) const {
    // With anyCase several members may match; the first in the document wins.
    for (const auto& [key, value] : object.get_ref<const Json::object_t&>())
        if (sameName(key, name, style.anyCase)) return &value;
    return nullptr;
}

std::shared_ptr<TaggedRecord> RecordReader::readTagged(const Json& json) const {
    if (!json.is_object()) wrongKind(json, "an object");
    const Json* tag = find(json, style.tagName);
    if (!tag || !tag->is_string()) fail(fmt::format("has no '{}'", style.tagName));
    const std::string_view whole = tag->get_ref<const std::string&>();
    // With "Game." as m_before, "Game.Door, Lib" is looked up as "Door".
    std::string_view name = whole.substr(0, whole.find(','));
    if (name.starts_with(style.tags->m_before)) name.remove_prefix(style.tags->m_before.size());
    for (const TypeTags::Entry& entry : style.tags->m_entries)
        if (entry.tag == name) return entry.read(json, *this);
    fail(fmt::format("has the unknown type '{}'", whole));
}

Json RecordWriter::writeTagged(const TaggedRecord& record) const {
    // Compares the exact type, so an object of an unlisted derived class throws instead of being
    // written as its base.
    for (const TypeTags::Entry& entry : style.tags->m_entries)
        if (*entry.type == typeid(record)) {
            Json object = Json::object();
            object[std::string(style.tagName)] = style.tags->m_before + entry.tag + style.tags->m_after;
            entry.write(record, object, *this);
            return object;
        }
    throw DataError(fmt::format("the type {} has no tag", typeid(record).name()));
}

double RecordWriter::shortest(float value) {
    // 0.1f converted directly would be written as 0.10000000149011612; going through its shortest
    // text gives 0.1.
    return std::isfinite(value) ? std::strtod(fmt::format("{}", value).c_str(), nullptr) : value;
}
