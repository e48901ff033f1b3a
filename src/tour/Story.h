#pragma once

class Driver;
class Heart;

// Plays through a scene like somebody who wants to go on: skips what can be skipped, answers what
// is asked and wins the scene's level.
void watchScene(Driver& player);

// Goes from a level's last move past its reward to the island.
void leaveWonLevel(Driver& player);

// Waits until the quests are there: at first the game asks the player to open them, later they come
// by themselves.
void waitForQuests(Driver& player);

// Starts the game again with what was saved last, as if the program had ended at this very moment.
void startAgain(Driver& player);

// Repairs all of the island that is shown, as its story does in the end. It is seen after
// startAgain().
void mendEverything(Heart& game);
