#pragma once

class Driver;

// Plays the game as a new player would, from the first screen on, and takes pictures on the way.
// Throws when something that should be there to be pressed is not.
void playTour(Driver& player);
