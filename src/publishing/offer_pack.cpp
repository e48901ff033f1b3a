// A program that publishes only special offers, from the files of a build: for testers, or for players of
// another platform. Usually offers are published by ./publish, which also raises their version. The editor's
// settings are used: `upload` names the server.

#include "OfferPack.h"
#include "base/Usage.h"

#include <cstdio>

namespace {

int upload(const Path& settings, const Path& folder, std::string_view which, const std::string& platform) {
    if (which != "live" && which != "inHouse") throw DataError("players are 'live', testers 'inHouse'");
    const std::string faults = UploadToCdn(readUploadServer(settings), folder / "special_offer.zip",
        folder / "special_offer_version.txt", which == "live", platform);
    const bool good = faults == " ";
    std::puts(good ? "The offers are there." : faults.c_str());
    return good ? 0 : 1;
}

int fetch(const std::string& url, const Path& folder) {
    std::filesystem::create_directories(folder);
    const bool good = DownloadLatestZipSync(url, folder) && DownloadLatestVersionSync(url, folder);
    std::puts(good ? "The offers are here." : "They can't be fetched.");
    return good ? 0 : 1;
}

}  // namespace

constexpr Usage usage{.ways = R"(
offer_pack raise special_offer_version.txt    adds the number of this build, or 1, to its version
offer_pack upload SETTINGS FOLDER live|inHouse Android    puts zip and version from the folder on the upload server
offer_pack fetch URL FOLDER                   what players get at the moment, from the folder at the address
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    const std::vector<std::string> words(argv + 1, argv + argc);
    const auto asks = [&](std::string_view verb, std::size_t count) {
        return words.size() == count && words[0] == verb;
    };
    if (asks("raise", 2)) {
        ChangeVersionNumberInBundle(words[1]);
        return 0;
    }
    if (asks("upload", 5)) return upload(words[1], words[2], words[3], words[4]);
    if (asks("fetch", 3)) return fetch(words[1], words[2]);
    return usage.refuse();
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
