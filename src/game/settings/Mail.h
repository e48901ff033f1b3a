#pragma once

#include "time/Routine.h"

#include <string>
#include <string_view>

class Heart;
class LinkAnswer;

// A letter to those who make the game, which the device's own mail program sends. What we need to know of the
// device stands below the player's words.
class Mail : public Tracked {
public:
    // Whether the settings have an address for letters.
    [[nodiscard]] static bool canWrite(const Heart& game);

    // Calls `begun` once the device has said that its mail program opens. That may take seconds, and some
    // devices only say it when that program is closed. If there is none, the player is told what to
    // do instead.
    void write(Heart& game, std::string_view subject, std::function<void()> begun);

    static std::string MyEscapeURL(std::string_view text);

private:
    static Routine await(Heart* game, LinkAnswer opens, std::function<void()> begun);
    RoutineId m_waits = RoutineId::none;
    Seconds m_again = 0;  // until then a second press opens nothing
};
