#pragma once

class Driver;
class Heart;

// Watches the scene that plays as somebody does who wants to go on: skips what can be skipped, answers what is asked, wins its
// level.
void watchScene(Driver& player);

// From the last move over its reward to the island.
void leaveWonLevel(Driver& player);

// Until the quests are there: at first the game asks the player to open them, later they come by themselves.
void waitForQuests(Driver& player);

// As whoever comes back after the program has ended at this very moment: with what was saved last.
void startAgain(Driver& player);

// The island that is shown stands as its story leaves it; whoever begins again there sees all of it.
void mendEverything(Heart& game);
