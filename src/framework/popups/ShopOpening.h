#pragma once

#include "data/NamedEnum.h"

// clang-format off
#define SHOP_TRIGGERS(value) \
    value(BankPressed, 0) value(OutOfGold, 1) value(Sale, 2) value(ChallengesPressed, 3) \
    value(AutoOpenSpecialOffer, 4) value(HappyHourAnnouncement, 5) value(HappyHourIcon, 6)
#define PLAYER_LOCATIONS(value) \
    value(Meta, 0) value(Level, 1) value(Clubs, 2) value(Quest, 3) value(IntroLevel, 4) value(RefillLives, 5) \
    value(PaymentSystem, 6) value(Retry, 7) value(RefillFlowers, 8) value(VesperCavern, 9) \
    value(RefillLanterns, 10) value(HappyHourAnnouncement, 11)
// clang-format on
NAMED_ENUM(ShopWindowTrigger, int, SHOP_TRIGGERS)
NAMED_ENUM(PlayerLocation, int, PLAYER_LOCATIONS)

// Why the player comes to the shop, and where from.
struct ShopOpening {
    ShopWindowTrigger trigger = ShopWindowTrigger::BankPressed;
    PlayerLocation location = PlayerLocation::Meta;
};
