// A program that publishes content which the game downloads. ./publish builds the content first.

#include "OwnFolders.h"
#include "ServerFolder.h"
#include "base/Usage.h"
#include "database/EditorSettings.h"
#include "start/PlayersSettings.h"

#include <fmt/format.h>

#include <cstdio>

namespace {

// The place where content is published: a folder on this computer, or the upload server in the editor's
// settings.
ContentPlace placeAt(const Path& where) {
    if (std::filesystem::is_directory(where)) return contentHere(where);
    if (!isThere(where)) throw DataError(fmt::format("{}: there is no such folder", where.string()));
    return contentOnServer(readEditorSettings(where).upload, "live", programFolder() / "published");
}

}  // namespace

constexpr Usage usage{.leastWords = 1, .ways = R"(
publish FOLDER               what has changed comes to the folder from which the content server serves
publish SETTINGS.json        the same on the upload server that the level editor's settings name
publish FOLDER levels.zip    also where somebody else has published this pack since
publish --check SETTINGS.json     whether the game can read the settings that a program for players gets
publish --ask-to-update FOLDER    whoever has an older program than this one is asked to fetch the new one first
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    std::vector<std::string> words(argv + 1, argv + argc);
    if (words[0] == "--check") {
        if (words.size() != 2) return usage.refuse();
        readPlayersSettings(words[1]);  // throws what is wrong
        return 0;
    }
    const bool asks = std::erase(words, "--ask-to-update") > 0;
    if (words.empty() || (asks && words.size() > 1)) return usage.refuse();
    const ContentPlace place = placeAt(words[0]);
    if (asks) {
        place.write("android_app_version.txt", bytesOf(PROGRAM_VERSION));
        fmt::print("Who has an older program than {} is asked to update.\n", PROGRAM_VERSION);
        return 0;
    }
    const ServerFolder built{
        .built = programFolder() / "server", .record = contentFolder() / "published.json"};
    for (const std::string& outcome : built.publish(place, {words.begin() + 1, words.end()}))
        fmt::print("{}\n", outcome);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
