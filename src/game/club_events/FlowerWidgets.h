#pragma once

#include "widgets/Countdown.h"

// Shows the flowers that the player has left. Each place shows one of three parts: "flower00" (awake),
// "flowerAlert00" (the next to fall asleep) or "Deadflower00" (asleep), and so on up to "04". "NoFlower"
// appears when all are asleep.
class Flowers : public Component {
protected:
    void start() override;

private:
    void show();
};

// The time until the flowers wake up: "New flowers in: 5h:12m". Empty when the event ends before.
class FlowerEventNextFlowers : public CountdownText {
    std::optional<std::string> text() override;
};
