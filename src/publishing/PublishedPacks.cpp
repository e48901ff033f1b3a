#include "PublishedPacks.h"

#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

bool PublishedPack::isOurs(std::span<const std::uint8_t> pack) const {
    return is(pack) || std::ranges::find(ours, crc32(pack)) != ours.end();
}

PublishedPacks readPublishedPacks(const Path& file) {
    const std::optional<std::string> text = readTextFileOrThrow(file);
    return text ? readRecord<PublishedPacks>(*text, file.string(), {.knownOnly = true}) : PublishedPacks();
}

void savePublishedPacks(const PublishedPacks& packs, const Path& file) {
    const std::string text = writeRecord(packs, {.indent = 4}) + "\n";
    if (readTextFile(file) != text && !replaceFile(file, text))
        throw DataError(fmt::format("{} can't be written", file.string()));
}

PublishedPacks joined(PublishedPacks one, const PublishedPacks& other) {
    for (const auto& [name, theirs] : other) {
        PublishedPack& pack = one[name];
        // Both have met the same number last, perhaps with two packs.
        const bool isDoubtful =
            pack.highest == theirs.highest && (pack.number != theirs.number || pack.crc != theirs.crc);
        if (theirs.number > pack.number) pack.number = theirs.number, pack.crc = theirs.crc;
        pack.highest = std::max(pack.highest, theirs.highest) + (isDoubtful ? 1 : 0);
        pack.unlisted = std::max(pack.unlisted, theirs.unlisted);
        for (const std::uint32_t crc : theirs.ours)
            if (std::ranges::find(pack.ours, crc) == pack.ours.end()) pack.ours.push_back(crc);
    }
    return one;
}

std::vector<OtherBranch> readOtherBranches(const Path& file) {
    std::vector<OtherBranch> branches;
    for (const std::string& line : splitLines(readTextFile(file).value_or(""))) try {
            const std::size_t blank = line.find(' ');
            if (blank == line.npos) continue;
            const std::string name = line.substr(0, blank);
            branches.push_back({name, readRecord<PublishedPacks>(line.substr(blank), name)});
        } catch (const DataError&) {  // somebody is at work there
        }
    return branches;
}

Path numberFileOf(const Path& pack) {
    return pack.parent_path() / fmt::format("{}_version.txt", pack.stem().string());
}
