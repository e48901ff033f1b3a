// A game server to try clubs, purchases and several devices with: games that name its address in their settings meet here.

#include "support/GameServer.h"

#include "time/Clock.h"

#include <cstdlib>
#include <iostream>

int main(int argc, char** argv) {
    GameServer server(argc > 1 ? std::atoi(argv[1]) : 8100);
    server.on("RequestUTC", [](GameServer::Player&, const Json&) {
        return Json{{"$type", "ReplyUTC"}, {"UTCnowMs", Clock().utcMilliseconds()}};
    });
    std::cout << "In the settings.json of each game: {\"servers\": {\"game\": \"" << server.url() << "\"}}\n"
              << "Enter ends it." << std::endl;
    std::cin.get();
    for (const std::string& request : server.requests()) std::cout << request << '\n';
}
