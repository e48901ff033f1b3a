#pragma once

// What the number of a quest says: 120030 is the third one of area 1, chapter 2.
int QuestIDToArea(int id);
int QuestIDToChapter(int id);
int QuestIDToIsland(int id);  // the island on which its scenes play
