#pragma once

#include "base/Random.h"
#include "data/Json.h"

// A server that can't be trusted: now and then it changes what it says, anywhere in an answer. Numbers become huge or negative,
// texts become lists, members are missing or come from elsewhere.
//
//     server.beforeAnswer = Liar(7);
class Liar {
public:
    explicit Liar(int seed) : m_random(static_cast<std::uint32_t>(seed)) {}
    void operator()(Json& answer);

    // Whether a game says only that it didn't understand the server.
    [[nodiscard]] static bool explains(const std::string& error);

private:
    void lieAbout(Json& place, const Json& all);
    Json anything(const Json& all);

    LooseRandom m_random;
};
