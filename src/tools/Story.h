#pragma once

class Driver;

// Watches the scene that plays as somebody does who wants to go on: skips what can be skipped, answers what is asked.
void watchScene(Driver& player);
