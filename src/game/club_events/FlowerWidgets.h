#pragma once

#include "ui/Countdown.h"

// The flowers that the player has left. Of each place it shows one part: "flower00" is awake, "flowerAlert00" the next to fall
// asleep, "Deadflower00" sleeps; up to "04". "NoFlower" is there when all do.
class Flowers : public Component {
protected:
    void start() override;

private:
    void show();
};

// When they wake up: "New flowers in: 5h:12m". Empty when the event ends before.
class FlowerEventNextFlowers : public CountdownText {
    std::optional<std::string> text() override;
};
