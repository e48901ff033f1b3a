#include "LevelsPack.h"

#include "PackThere.h"
#include "PublishedPacks.h"
#include "ServersTurn.h"
#include "base/Log.h"
#include "packs/Zip.h"
#include "run/Trap.h"
#include "text/Text.h"

#include <algorithm>

namespace {

using Members = std::map<std::string, Bytes>;

Bytes bytes(std::string_view text) { return {bytesOf(text).begin(), bytesOf(text).end()}; }

struct Pack {
    std::vector<LevelInfo> levels;
    Members members;
    std::array<int, std::size(levelGroups)> count = {};
};

// The level's name in messages.
std::string called(int level, int type) {
    return fmt::format("Level {} ({})", level, levelGroups[type].name);
}

// Thrown when a level is missing. Players count the levels that they get, so all later ones would get a
// wrong number.
struct LevelLacks : DataError {
    LevelLacks(int number, int group)
        : DataError(fmt::format("{} is missing: players would call each one behind it one less. Publish a "
                                "saved version of it.",
              called(number, group))),
          id(number),
          type(group) {}
    int id, type;
};

// Makes a pack of the published levels. Throws DataError when a level would get a wrong number.
Pack packOf(std::vector<LevelInfo> published, const LevelsEmitOrder& emitOrder) {
    std::erase_if(published, [](const LevelInfo& level) {
        return level.data.empty() || static_cast<std::size_t>(level.type) >= std::size(levelGroups);
    });
    Pack pack;
    std::array<std::string, std::size(levelGroups)> names, difficulties;
    const std::string date = publishingDate();
    const auto twice = std::ranges::adjacent_find(published, [](const LevelInfo& one, const LevelInfo& next) {
        return one.type == next.type && one.level_id == next.level_id;
    });
    if (twice != published.end())
        throw DataError(fmt::format("{} has two published versions", called(twice->level_id, twice->type)));
    for (const LevelInfo& level : published) {
        const auto type = static_cast<std::size_t>(level.type);
        if (const int place = pack.count[type] + 1; level.level_id != place)
            throw LevelLacks(place, level.type);
        const std::string name = Path(level.name).stem().string() + "#" + date;
        if (!pack.members.emplace(name + ".json", bytes(level.data)).second)
            throw DataError(fmt::format("Two levels are called {}", name));
        names[type] += name + "\n";
        difficulties[type] +=
            static_cast<char>('0' + std::clamp(level.difficulty, 0, 9));  // games read a digit for each
        ++pack.count[type];
    }
    for (std::size_t type = 0; type < pack.count.size(); ++type) {
        pack.members[levelGroups[type].desc] = bytes(names[type]);
        pack.members[levelGroups[type].diff] = bytes(difficulties[type]);
        logInfo("group.count {}", pack.count[type]);
    }
    pack.members["LevelsEmitOrder.json"] = bytes(writeRecord(emitOrder, {.indent = 4}));
    pack.levels = std::move(published);
    return pack;
}

// Why nobody should get this level; empty for a sound one. The level is played to find out.
std::string faultOf(const LevelInfo& level) {
    try {
        (void)publishableLevel(level.data, called(level.level_id, level.type));
        return {};
    } catch (const DataError& trap) {
        return trap.what();
    }
}

}  // namespace

std::string publishingDate(std::time_t at) {
    std::tm day{};
    localtime_r(&at, &day);
    return fmt::format("{}_{}_{}", day.tm_mon + 1, day.tm_mday, day.tm_year + 1900);
}

Routine UploadLatestLevelsIntoServer(LevelsDb& levels, UploadServer server, PublishingView& view,
    std::optional<LevelsEmitOrder> emitOrder, int shipped, Path root, std::uint32_t mayReplace) {
    const auto refuse = [&view](const std::string& why) {
        view.ClearProgressBar();
        view.ShowMessagePopup("Error", why);
    };
    const auto show = [&view](const char* step, float part) {
        view.DisplayProgressBar("Build Zip file", step, part);
    };
    if (const std::string name = levels.DbName(); name != LevelsDb::ProductionDb) {
        refuse("Cannot publish from " + name);
        co_return;
    }
    if (!emitOrder) {
        refuse("The levels' emit order is missing");
        co_return;
    }
    const Path folder = root / "published", zipFile = folder / "levels.zip",
               versionFile = folder / "levels_version.txt";
    if (const std::string lack = server.lack(); !lack.empty()) {
        refuse("Nothing can go out: " + lack);
        co_return;
    }
    std::error_code missing;  // ignored, since writing the files then fails, too
    std::filesystem::create_directories(folder, missing);
    show("Loading levels data", 0.1f);
    co_await nextFrame();

    // The right to publish is kept to the end, so that nobody else publishes in between, and a number and its
    // zip always belong together.
    using enum PublishingTurn::Whose;
    PublishingTurn turn = levels.publishingTurn();
    PublishingTurn::Whose whose = turn.ask();
    while (whose == others) {
        show("Somebody else is publishing. You are next...", 0.1f);
        co_await seconds(0.5);
        whose = turn.ask();
    }
    if (whose != ours) {
        refuse("The levels can't be read");
        co_return;
    }
    Pack pack;
    std::string fault;
    for (bool again = true; again;) {
        LevelsDb::LevelInfos published = levels.GetAllPublishedLevels();
        if (!published || published->empty()) {
            refuse(published ? "No levels found for publish. Publishing non-production?"
                             : "The levels can't be read");
            co_return;
        }
        again = false;
        try {
            pack = packOf(std::move(*published), *emitOrder);
            fault.clear();
        } catch (const LevelLacks& gap) {
            fault = gap.what();
            // Adds what the database lacks for the level. If something was added, the pack is tried again:
            // the level may have had a published version all along, which can be found now.
            again = levels.CompleteLevel(gap.id, gap.type);
        } catch (const DataError& error) {
            fault = error.what();
        }
    }
    for (std::size_t i = 0; i < pack.levels.size() && fault.empty(); ++i) {
        constexpr std::size_t inAFrame = 24;
        fault = faultOf(pack.levels[i]);
        if (i % inAFrame != 0) continue;
        (void)turn.lasts();  // so that the server doesn't close its connection
        co_await nextFrame();
    }
    if (!fault.empty()) {
        refuse(fault);
        co_return;
    }
    show("Compress to zip...", 0.5f);
    co_await nextFrame();

    const Bytes zip = zipOf(pack.members);
    const auto empty = std::ranges::find(pack.count, 0);
    const Path live = "live", name = "levels_2.0/levels.zip";
    const int last = levels.GetLastPublishId(), known = std::max(last, shipped);
    // ./publish brings levels there, too, and knows nothing of this database.
    ServersTurn atServer(server, folder);
    const auto isNext = [&] {
        try {
            return atServer.take();
        } catch (const DataError& error) {
            fault = error.what();
            return true;
        }
    };
    while (!isNext()) {
        (void)turn.lasts();
        show("Somebody else is publishing. You are next...", 0.5f);
        co_await seconds(1);
    }
    PackThere there;
    if (fault.empty()) try {
            there = packAt(contentOnServer(server, live, folder), name, known);
        } catch (const DataError& error) {
            fault = error.what();
        }
    const int number = std::max(known, there.number.value_or(-1)) + 1;
    if (!fault.empty())
        fault = "Nothing can go out: " + fault;
    else if (!replaceFile(zipFile, zip))
        fault = zipFile.string() + " can't be written";
    else if (empty != pack.count.end())
        fault =
            fmt::format("{} is empty! No levels added to zip!", levelGroups[empty - pack.count.begin()].desc);
    else if (last == -1)
        fault = "Latest publish ID not found. Publishing non-production?";
    else if (const std::size_t has = there.content ? levelCountIn(*there.content) : 0;
             levelCountIn(zip) < has)
        fault = fmt::format(
            "Players have {} levels, and here are {}. Nobody ever loses levels: add those that are missing.",
            has, levelCountIn(zip));
    if (!fault.empty()) {
        refuse(fault);
        co_return;
    }
    if (there.content && crc32(*there.content) != mayReplace && !levels.HasPublished(*there.content)) {
        view.ClearProgressBar();
        view.AskToReplace(crc32(*there.content));
        co_return;
    }
    show("Upload to cloud...", 0.5f);
    co_await nextFrame();

    if (!levels.AddPublish(number, zip) || !replaceFile(versionFile, std::to_string(number))) {
        refuse("Failed to upload publish data to cloud");
        co_return;
    }
    show("Upload to SFTP...", 0.8f);
    co_await nextFrame();

    const auto send = [&](const Path& file) -> std::string {
        std::string problem;
        if (turn.ask() == ours)
            problem = uploadSFTPWhile([&] { return turn.lasts() && !atServer.isLost(); }, server,
                server.contentRoot / live / name.parent_path() / file.filename(), file);
        if (turn.lasts()) return problem;
        return "The database has fallen silent, and others may have published since.";
    };
    fault = send(zipFile);
    show("Upload to server...", 1);
    co_await nextFrame();

    // The number is sent last, since players' games read it first: the zip must already be there.
    if (fault.empty()) fault = send(versionFile);
    if (fault.empty())
        levels.SetLastSent(number, server.sftpHost);
    else
        view.ShowMessagePopup("Error", "Players keep the levels they have. Publish again.\n" + fault);
    view.ClearProgressBar();
}
