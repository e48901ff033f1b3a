#pragma once

#include "clubs/Clubs.h"
#include "clubs/DocumentText.h"
#include "net/ServerConnect.h"

// How `Clubs` sends most of its requests and takes in the replies. Only for its own sources.
namespace Clubs {

// Takes in the documents that a reply brings. A refusal mostly brings none, which doesn't mean that the
// player has none.
template <class Reply>
bool Clubs::takeDocuments(const Reply* reply) {
    if (!reply) return false;
    const bool well = reply->IsSuccess();
    const auto came = [&](const Protocol::Text& text) { return well || !isNone(text); };
    if constexpr (requires { reply->state; })
        if (came(reply->state)) SetMyState(reply->state);
    if constexpr (requires { reply->club; }) {
        if (came(reply->club)) SetMyClub(reply->club);
        if (well) m_requestMyClubOperation.Cancel();  // its answer would be older
    }
    if constexpr (requires { reply->chat; })
        if (came(reply->chat)) SetMyChat(reply->chat);
    return well;
}

template <class Request, class Reply>
void Clubs::start(Call<Request, Reply>& call, Request request, const Ending& ending) {
    call.Start(
        m_game.server, std::move(request), [this, ending](auto&, const std::string&) { end(ending, false); },
        [this, ending](auto&, const Reply* reply) { end(ending, takeDocuments(reply)); });
}

}  // namespace Clubs
