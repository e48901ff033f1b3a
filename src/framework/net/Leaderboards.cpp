#include "net/Leaderboards.h"

#include "base/Log.h"
#include "data/Record.h"

void Leaderboards::requestPlayers(Players& kind, bool global) {
    if (kind.operation.IsRunning()) return;
    const std::optional<int> id = m_who.playerId();
    if (!id) return OnFailure();  // the server has yet to say who he is there
    Protocol::RequestPlayersLB asked;
    asked.global = global;
    asked.playerId = *id;
    request(kind, std::move(asked));
}

void Leaderboards::requestClubs(Clubs& kind, bool global) {
    if (kind.operation.IsRunning()) return;
    Protocol::RequestClubsLB asked;
    asked.global = global;
    asked.myClubId = m_who.clubId();
    request(kind, std::move(asked));
}

// Asks the server for a board. Its entries come as texts with JSON of their own. If they can't be read, the
// earlier board stays.
template <class OneKind, class Request>
void Leaderboards::request(OneKind& kind, Request asked) {
    const auto fail = [this](const auto&, const std::string&) { OnFailure(); };
    kind.operation.Start(m_server, std::move(asked), fail, [this, &kind](const auto&, const auto* reply) {
        if (!reply || !reply->IsSuccess()) return OnFailure();
        typename decltype(kind.board)::value_type board;
        try {
            if (reply->items)
                board.entries =
                    readRecord<std::decay_t<decltype(*board.entries)>>(*reply->items, "leaderboard");
            if (reply->myitem)
                board.mine = readRecord<std::decay_t<decltype(*board.mine)>>(*reply->myitem, "own place");
        } catch (const DataError& error) {
            logError("{}", error.what());
            return OnFailure();
        }
        board.myPlace = reply->myplace;
        kind.board = std::move(board);
        kind.received();
    });
}
