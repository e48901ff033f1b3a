// A game server to try clubs, purchases, islands that are fetched, and several devices with: games that name its address in
// their settings meet here. It believes whoever speaks, and hears this machine alone: it is no server for players.

#include "OwnFolders.h"
#include "base/Usage.h"
#include "support/departments/BackOffice.h"
#include "support/departments/Calendar.h"
#include "support/departments/Clubs.h"

#include <fmt/format.h>

#include <iostream>

namespace {

void sayWhatRuns(GameServer& server) {
    const std::int64_t now = server.utcMilliseconds() / 1000;
    for (const Calendar::Run& run : server.department<Calendar>()->runsAround(now)) {
        if (run.end <= now || run.start > now + 14 * 24 * 3600) continue;
        const std::string_view name = Calendar::nameOf(run.kind);
        if (run.start <= now)
            fmt::print("    {} runs for {} more hours\n", name, (run.end - now) / 3600);
        else
            fmt::print("    {} begins in {} hours\n", name, (run.start - now) / 3600 + 1);
    }
}

// What games fetch while they run: islands. Of levels, offers and the program theirs are the newest, and there is no other balance.
void serveContent(GameServer& server) {
    for (const char* version : {"/levels_2.0/levels_version.txt",
             "/SpecialOffers/Android/special_offer_version.txt", "/android_app_version.txt"})
        server.serve(version, [](const auto&) { return TestServer::Reply{.body = "0"}; });
    server.serve("/DynamicBalance_version.txt", [](const auto&) { return TestServer::Reply{.status = 404}; });
    const Path folder = programFolder() / "server";
    for (const auto& pack : std::filesystem::recursive_directory_iterator(folder))
        server.serve(
            "/" + pack.path().lexically_relative(folder).string(), [file = pack.path()](const auto&) {
                return TestServer::Reply{.body = readTextFile(file).value_or("")};
            });
}

}  // namespace

constexpr Usage usage{.ways = R"(
game_server                    forgets everybody when it ends
game_server FOLDER             goes on from what lies there
game_server FOLDER 8101        at another port
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    GameServer server({.port = argc > 2 ? std::atoi(argv[2]) : 8100,
        .folder = argc > 1 ? Path(argv[1]) : Path(),
        .realTime = true});
    const std::string reports = server.department<BackOffice>()->url();
    server.department<BackOffice>()->onEvent = [](const Json& event) {
        fmt::print("{}\n", BackOffice::line(event));
        std::fflush(stdout);
    };
    serveContent(server);
    std::string content = server.url();
    content.pop_back();  // its slash: addresses go on with one
    const Json settings = {
        {"servers", {{"game", server.url()}, {"content", content}, {"backOffice", reports}}},
        {"keys", {{"backOffice", BackOffice::token()}, {"backOfficeSalt", BackOffice::salt}}}};
    fmt::print("This server believes whoever speaks. It is for this machine only.\n"
               "The settings.json of each game:\n\n{}\n\n"
               "What games report is told here as it comes.\n"
               "A number pushes the server's clock on by so many hours: games see it when they are started.\n"
               "Enter ends it.\n",
        settings.dump(4));
    server.department<Calendar>()->beginYear();
    server.department<ClubOffice>()->acquaintances = 9;
    sayWhatRuns(server);
    for (std::string line; std::getline(std::cin, line) && !line.empty();) {
        server.pushOn(std::atof(line.c_str()) * 3600);
        fmt::print("{} hours later\n", line);
        sayWhatRuns(server);
    }
    for (const std::string& request : server.requests()) fmt::print("{}\n", request);
}
