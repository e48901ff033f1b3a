#pragma once

#include "base/Random.h"
#include "data/Json.h"

// Makes a server untrustworthy: now and then it changes an answer, anywhere in it. Numbers become huge or
// negative, texts become lists, members are missing or come from elsewhere.
//
//     server.beforeAnswer = Liar(7);
class Liar {
public:
    explicit Liar(int seed) : m_random(static_cast<std::uint32_t>(seed)) {}
    void operator()(Json& answer);

    // Whether an error that a game has logged says only that the game didn't understand the server.
    [[nodiscard]] static bool explains(const std::string& error);

private:
    void lieAbout(Json& place, const Json& all);
    Json anything(const Json& all);

    LooseRandom m_random;
};
