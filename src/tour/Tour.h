#pragma once

class Driver;

// Plays the game like a new player, from the first screen on, and takes pictures. Throws when a button that
// has to be pressed is missing.
void playTour(Driver& player);
