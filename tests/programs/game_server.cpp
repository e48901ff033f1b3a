// A game server to try clubs, purchases and several devices with: games that name its address in their settings meet here.
//
//     game_server                    forgets everybody when it ends
//     game_server FOLDER             goes on from what lies there
//     game_server FOLDER 8101        at another port

#include "support/departments/BackOffice.h"

#include <fmt/format.h>

#include <iostream>

int main(int argc, char** argv) {
    GameServer server({.port = argc > 2 ? std::atoi(argv[2]) : 8100,
        .folder = argc > 1 ? Path(argv[1]) : Path(),
        .realTime = true});
    const std::string reports = server.department<BackOffice>()->url();
    server.department<BackOffice>()->onEvent = [](const Json& event) {
        fmt::print("{}\n", BackOffice::line(event));
        std::fflush(stdout);
    };
    fmt::print(
        "In the settings.json of each game: {{\"servers\": {{\"game\": \"{}\", \"backOffice\": \"{}\"}},\n"
        "    \"keys\": {{\"backOffice\": \"{}\", \"backOfficeSalt\": \"{}\"}}}}\n"
        "What games report is told here as it comes.\n"
        "A number pushes the server's clock on by so many hours; Enter ends it.\n",
        server.url(), reports, BackOffice::token(), BackOffice::salt);
    for (std::string line; std::getline(std::cin, line) && !line.empty();) {
        server.pushOn(std::atof(line.c_str()) * 3600);
        fmt::print("{} hours later\n", line);
    }
    for (const std::string& request : server.requests()) fmt::print("{}\n", request);
}
