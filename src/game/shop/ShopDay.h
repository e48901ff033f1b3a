#pragma once

class Heart;

// The shop's day ends at the player's midnight.
namespace ShopDay {
int getNextResetDateTime(const Heart& game);  // seconds since 1970
}
