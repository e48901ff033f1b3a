#include "ServerFolder.h"

#include "PublishedPacks.h"
#include "data/CredibleVersion.h"
#include "level/LevelGroups.h"
#include "packs/Zip.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

struct NumberedPack {
    Path name;
    Bytes content;
    std::string before;  // what stands before the number in its file: "0.0."
    int number = 0;
    bool goesOut = false;
    std::string outcome;
};

// As games read it: one that they wouldn't believe is none.
int numberIn(std::string_view text, int shipped) {
    const std::vector<std::string> parts = split(trim(text), '.');
    return credibleVersion(numberFrom<int>(parts.back()).value_or(-1), shipped);
}

std::size_t levelsIn(const Bytes& zip, const Path& name) try {
    return splitLines(textOf(Zip(zip, name).read(levelGroups[0].desc).value_or(Bytes()))).size();
} catch (const DataError&) {
    return 0;  // no zip
}

// Decides whether the pack goes out, and under which number.
void compare(NumberedPack& pack, const PublishedPack& last, const ContentPlace& place, bool anyway) {
    const std::optional<Bytes> there = place.read(pack.name), text = place.read(numberFileOf(pack.name));
    const int number = text ? numberIn(textOf(*text), pack.number) : -1;
    const bool changed = !last.is(pack.content), same = there == pack.content;
    const bool fromElsewhere = number > last.number && !same && !(there && last.is(*there));
    const std::string name = pack.name.filename();
    if (changed && fromElsewhere && !anyway)
        throw DataError(fmt::format(
            "{}: somebody else has published number {} since, which would be lost. Take it over first (`git "
            "pull`), or name {} behind the folder to replace it",
            name, number, name));
    if (!changed && fromElsewhere && !anyway) {
        pack.outcome = fmt::format("{}: as it was; players have number {} of somebody else", name, number);
    } else if (!changed && there && !text && !anyway) {
        pack.outcome = fmt::format("{}: was taken back, and hasn't changed since", name);
    } else if (!changed && same && number >= last.number) {
        pack.outcome = fmt::format("{}: as it was, number {}", name, number);
    } else {
        if (const std::size_t before = there ? levelsIn(*there, name) : 0, now = levelsIn(pack.content, name);
            now < before)
            throw DataError(
                fmt::format("{}: it has {} levels and players have {}. Their games would refuse it: "
                            "nobody ever loses levels",
                    name, now, before));
        pack.goesOut = true;
        pack.number = std::max(number + 1, pack.number);
        pack.outcome = fmt::format("{}: goes out as number {}", name, pack.number);
    }
}

}  // namespace

std::vector<std::string> ServerFolder::publish(
    const ContentPlace& place, const std::set<std::string>& anyway) const {
    PublishedPacks published = readPublishedPacks(record);
    std::vector<NumberedPack> packs;
    std::vector<std::pair<Path, Bytes>> others;  // each has an address of its own for every content
    std::vector<std::string> outcomes;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(built)) {
        const Path name = entry.path().lexically_relative(built);
        if (!entry.is_regular_file() || name.string().ends_with("_version.txt")) continue;
        Bytes content = readFileOrThrow(entry.path()).value();
        const std::optional<std::string> number = readTextFileOrThrow(built / numberFileOf(name));
        if (!number) {
            others.emplace_back(name, std::move(content));
            continue;
        }
        NumberedPack& pack = packs.emplace_back(NumberedPack{.name = name,
            .content = std::move(content),
            .before = number->substr(0, number->rfind('.') + 1)});
        const std::string file = name.filename();
        pack.number = published[file].numberFor(pack.content);
        compare(pack, published[file], place, anyway.contains(file));
        outcomes.push_back(pack.outcome);
    }
    std::erase_if(packs, [](const NumberedPack& pack) { return !pack.goesOut; });
    for (const auto& [name, content] : others)
        if (place.read(name) != content) place.write(name, content);
    for (const NumberedPack& pack : packs) place.write(pack.name, pack.content);
    // A number is used up before anybody hears of it. What it stands for is known once all have gone out: until then the content
    // counts as changed.
    const auto remember = [&](const auto& crcOf) {
        for (const NumberedPack& pack : packs)
            published[pack.name.filename()] = {.number = pack.number, .crc = crcOf(pack.content)};
        if (!packs.empty() && !replaceFile(record, writeRecord(published, {.indent = 4}) + "\n"))
            throw DataError(fmt::format("{} can't be written", record.string()));
    };
    remember([](const Bytes&) { return 0u; });
    for (const NumberedPack& pack : packs)
        place.write(numberFileOf(pack.name), bytesOf(pack.before + std::to_string(pack.number)));
    remember([](const Bytes& content) { return crc32(content); });
    std::ranges::sort(outcomes);
    return outcomes;
}
