#include "departments/Session.h"

Session::Session(GameServer& server) {
    const auto always = [&](const char* request, Json record) {
        server.on(request, [record](GameServer::Player&, const Json&) { return record; });
    };
    always("RequestLocation", reply("ReplyLocation", {{"europe", true}}));
    always("RequestDoc", reply("ReplyDoc", {{"same", true}}));
    server.on("RequestUTC", [&server](GameServer::Player&, const Json&) {
        return reply("ReplyUTC", {{"UTCnowMs", server.utcMilliseconds()}});
    });
    server.on("RequestReportEvents", [](GameServer::Player&, const Json& request) {
        const Json events = request.value("e", Json::array());
        if (events.empty()) return Json();
        return reply("ReplyReportEvents",
            {{"minIdx", events.front().value("x", 0)}, {"maxIdx", events.back().value("x", 0)}});
    });
}
