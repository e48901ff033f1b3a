#include "ServerFolder.h"

#include "PublishedPacks.h"
#include "data/CredibleVersion.h"
#include "level/LevelGroups.h"
#include "packs/Zip.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

struct BuiltPack {
    Path name;
    Bytes content;
    // What stands before the number in the pack's number file, such as "0.0.". None for a pack without a
    // number: its address changes with its content.
    std::optional<std::string> beforeNumber = {};
    int number = 0;
    bool goesOut = false;
    std::string outcome = {};
};

std::vector<BuiltPack> packsIn(const Path& built) {
    std::vector<BuiltPack> packs;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(built)) {
        const Path name = entry.path().lexically_relative(built);
        if (!entry.is_regular_file() || name.string().ends_with("_version.txt")) continue;
        BuiltPack& pack = packs.emplace_back(BuiltPack{name, readFileOrThrow(entry.path()).value()});
        if (const auto number = readTextFileOrThrow(built / numberFileOf(name)))
            pack.beforeNumber = number->substr(0, number->rfind('.') + 1);
    }
    std::ranges::sort(packs, {}, &BuiltPack::name);
    return packs;
}

// The number as games read it; -1 if they would take it for a mistake.
int numberIn(std::string_view text, int shipped) {
    const std::vector<std::string> parts = split(trim(text), '.');
    return credibleVersion(numberFrom<int>(parts.back()).value_or(-1), shipped);
}

std::size_t levelsIn(const Bytes& zip) try {
    return splitLines(textOf(Zip(zip, "").read(levelGroups[0].desc).value_or(Bytes()))).size();
} catch (const DataError&) {
    return 0;  // this is no zip of levels
}

// Decides whether a numbered pack is published, and under which number.
void compare(BuiltPack& pack, const PublishedPack& last, const ContentPlace& place, bool anyway) {
    const std::string name = pack.name.filename();
    const auto stays = [&](std::string_view why) { pack.outcome = fmt::format("{}: {}", name, why); };
    pack.number = last.numberFor(pack.content);
    const std::optional<Bytes> there = place.read(pack.name), text = place.read(numberFileOf(pack.name));
    const int number = text ? numberIn(textOf(*text), pack.number) : -1;
    const bool changed = !last.is(pack.content), same = there == pack.content;
    if (!changed && same && number >= last.number) return stays(fmt::format("as it was, number {}", number));
    if (!anyway && number > last.number && !same && !(there && last.is(*there))) {
        if (!changed) return stays(fmt::format("as it was; players have number {} of somebody else", number));
        throw DataError(fmt::format(
            "{}: somebody else has published number {} since, which would be lost. Take it over first "
            "(git pull), or name {} behind the folder to replace it",
            name, number, name));
    }
    if (!anyway && !changed && there && !text) return stays("was taken back, and hasn't changed since");
    if (const std::size_t before = there ? levelsIn(*there) : 0, now = levelsIn(pack.content); now < before)
        throw DataError(fmt::format("{}: it has {} levels, and players have {}. Their games would refuse it: "
                                    "nobody ever loses levels",
            name, now, before));
    pack.goesOut = true;
    pack.number = std::max(number + 1, pack.number);
    pack.outcome = fmt::format("{}: goes out as number {}", name, pack.number);
}

}  // namespace

std::vector<std::string> ServerFolder::publish(
    const ContentPlace& place, const std::set<std::string>& anyway) const {
    PublishedPacks published = readPublishedPacks(record);
    std::vector<BuiltPack> packs = packsIn(built);
    std::vector<std::string> outcomes;
    for (BuiltPack& pack : packs) {
        const std::string name = pack.name.filename();
        if (pack.beforeNumber) {
            compare(pack, published[name], place, anyway.contains(name));
            outcomes.push_back(pack.outcome);
        } else {
            pack.goesOut = place.read(pack.name) != pack.content;
        }
    }
    std::erase_if(packs, [](const BuiltPack& pack) { return !pack.goesOut; });
    for (const BuiltPack& pack : packs) place.write(pack.name, pack.content);

    std::erase_if(packs, [](const BuiltPack& pack) { return !pack.beforeNumber; });
    const auto remember = [&](const auto& crcOf) {
        for (const BuiltPack& pack : packs)
            published[pack.name.filename()] = {.number = pack.number, .crc = crcOf(pack.content)};
        if (!packs.empty() && !replaceFile(record, writeRecord(published, {.indent = 4}) + "\n"))
            throw DataError(fmt::format("{} can't be written", record.string()));
    };
    // The new numbers are saved before they are published, so that none is ever used twice. They are first
    // saved without checksums: if publishing fails halfway, the packs count as changed the next time.
    remember([](const Bytes&) { return 0u; });
    for (const BuiltPack& pack : packs)
        place.write(numberFileOf(pack.name), bytesOf(*pack.beforeNumber + std::to_string(pack.number)));
    remember([](const Bytes& content) { return crc32(content); });
    return outcomes;
}
