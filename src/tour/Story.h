#pragma once

class Driver;
class Heart;

// Plays through a scene like a player in a hurry: skips what can be skipped, answers questions, and wins the
// scene's level.
void watchScene(Driver& player);

// Goes on from a level's last move, past the reward, to the island.
void leaveWonLevel(Driver& player);

// Waits until the quests are open. The first time, the game asks the player to open them; later they open
// by themselves.
void waitForQuests(Driver& player);

// Starts the game again with the state that was saved last, as if the program had just been ended.
void startAgain(Driver& player);

// Mends everything on the present island, as at the end of its story. This can be seen after startAgain().
void mendEverything(Heart& game);
