#pragma once

class Heart;

// The shop's day ends at the player's midnight.
namespace ShopDay {
int getNextResetDateTime(const Heart& game);  // seconds since 1970
// Whether a day is over that was to end then. One that lies far beyond tonight comes from a clock that ran ahead.
bool isOver(const Heart& game, int ends);
}  // namespace ShopDay
