#include "ServerFolder.h"

#include "PackThere.h"
#include "PublishedPacks.h"
#include "base/Log.h"

#include <fmt/format.h>

#include <algorithm>
#include <thread>

namespace {

struct BuiltPack {
    Path name;
    Bytes content;
    // What stands before the number in the pack's number file, such as "0.0.". None for a pack without a
    // number: its address changes with its content.
    std::optional<std::string> beforeNumber = {};
    int number = 0;
    bool goesOut = false;
    bool hasNumberThere = true;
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

// Remembers a pack as the last one that was built here and published.
void remember(PublishedPack& last, const Bytes& content, int number) {
    last.crc = crc32(content);
    if (std::ranges::find(last.ours, last.crc) == last.ours.end()) last.ours.push_back(last.crc);
    last.number = number;
    last.highest = std::max(last.highest, number);
}

// The branch from which this pack has gone out, if any.
const std::string* branchWith(
    const std::vector<OtherBranch>& branches, const std::string& name, const Bytes& pack) {
    for (const auto& [branch, packs] : branches)
        if (const auto known = packs.find(name); known != packs.end() && known->second.isOurs(pack))
            return &branch;
    return nullptr;
}

// Decides whether a numbered pack is published, and under which number. Says so in the outcome.
void compare(BuiltPack& pack, PublishedPack& last, const PackThere& there, bool anyway,
    const std::vector<OtherBranch>& branches, ServerFolder::Outcome& outcome) {
    const auto say = [&](std::vector<std::string>& lines, std::string_view text) {
        lines.push_back(fmt::format("{}: {}", pack.name.filename().string(), text));
    };
    const int number = there.number.value_or(-1);
    const bool isOldRecord = last.highest == 0;
    if (isOldRecord) last.unlisted = last.number;
    const bool isUnlisted = number < 0 ? isOldRecord && last.number > 0 : number <= last.unlisted;
    last.highest = std::max({last.highest, last.number, number});
    const bool changed = !last.is(pack.content), same = there.content == pack.content,
               byOthers = there.content && !same && !isUnlisted && !last.isOurs(*there.content);
    // Somebody else's copy has broken off between the pack and its number, so ours stands for two packs: it
    // isn't given again.
    if (byOthers && number == last.number) last.highest = std::max(last.highest, number + 1);
    const std::string theirs =
        number < 0 ? "half of somebody else's" : fmt::format("number {} of somebody else", number);
    if (same && number == last.highest) {
        remember(last, pack.content, number);
        return say(outcome.packs, fmt::format("as it was, number {}", number));
    }
    if (!changed && !anyway && there.content && !there.number)
        return say(outcome.packs, "was taken back, and hasn't changed since");
    const std::size_t before = there.content ? levelCountIn(*there.content) : 0,
                      now = levelCountIn(pack.content);
    const bool isTheirs = byOthers && !anyway;
    if (isTheirs || now < before) {
        // Programs ship it below the number that players have, so that they get what those have.
        if (number > 0) last.number = std::min(last.number, number - 1);
        last.highest = std::max(last.highest, last.number + 1);
        if (isTheirs && !changed) return say(outcome.packs, "as it was; players have " + theirs);
        const std::string name = pack.name.filename();
        if (const std::string* branch = byOthers ? branchWith(branches, name, *there.content) : nullptr) {
            outcome.lacking.insert(*branch);
            return say(
                outcome.kept, fmt::format("stays as it is: players have what went out from {}", *branch));
        }
        if (now < before)
            return say(outcome.kept,
                fmt::format(
                    "stays as it is: players have {} levels, and here are {}. Nobody ever loses levels. "
                    "docs/running.md says how to take over those that are missing",
                    before, now));
        return say(outcome.kept,
            fmt::format(
                "stays as it is: players have {}. If he used ./publish, start this again as soon as he has "
                "pushed. If he used the level editor, change the levels there. Or name {} behind the "
                "folder to replace his",
                theirs, pack.name.filename().string()));
    }
    pack.goesOut = true;
    pack.hasNumberThere = there.number.has_value();
    // The same pack keeps its number on a new server, so that who has the newest program fetches nothing.
    const bool keepsNumber = !changed && last.number == last.highest && number < last.number;
    pack.number = keepsNumber ? last.number : last.highest + 1;
    say(outcome.packs, fmt::format("goes out as number {}", pack.number));
}

}  // namespace

ServerFolder::Outcome ServerFolder::publish(const ContentPlace& place, std::string_view anyway) const {
    PublishedPacks published = readPublishedPacks(record);
    std::vector<BuiltPack> packs = packsIn(built);
    if (!anyway.empty() && std::ranges::none_of(packs, [&](const BuiltPack& pack) {
            return pack.beforeNumber && pack.name.filename() == anyway;
        }))
        throw DataError(fmt::format("'{}' is no pack with a number", anyway));
    for (const BuiltPack& pack : packs)
        if (!pack.beforeNumber && place.read(pack.name) != pack.content) place.write(pack.name, pack.content);
    std::erase_if(packs, [](const BuiltPack& pack) { return !pack.beforeNumber; });
    for (bool isWaiting = false; !place.takeTurn();) {
        if (!std::exchange(isWaiting, true))
            logInfo("Somebody else is publishing there. This goes on when that is done.");
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
    if (!place.read(leastProgram)) place.write(leastProgram, {});  // games report a server that has none
    Outcome outcome;
    for (BuiltPack& pack : packs) {
        const std::string name = pack.name.filename();
        PublishedPack& last = published[name];
        compare(pack, last, packAt(place, pack.name, last.number), anyway == name, branches, outcome);
    }
    std::erase_if(packs, [](const BuiltPack& pack) { return !pack.goesOut; });
    // The new numbers are saved before anything is published, so that none is ever used twice. They are first
    // saved without checksums: if publishing fails halfway, the packs count as changed the next time.
    for (const BuiltPack& pack : packs) {
        PublishedPack& last = published[pack.name.filename()];
        remember(last, pack.content, pack.number);
        last.crc = 0;
    }
    savePublishedPacks(published, record);
    // A pack without a file for its number counts as taken back. An empty one says that the first copy of it
    // hasn't ended yet.
    for (const BuiltPack& pack : packs)
        if (!pack.hasNumberThere) place.write(numberFileOf(pack.name), {});
    for (const BuiltPack& pack : packs) place.write(pack.name, pack.content);
    for (const BuiltPack& pack : packs) {
        place.write(numberFileOf(pack.name), bytesOf(*pack.beforeNumber + std::to_string(pack.number)));
        published[pack.name.filename()].crc = crc32(pack.content);
    }
    savePublishedPacks(published, record);
    return outcome;
}
