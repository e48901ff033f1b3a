#pragma once

#include "staging/SceneWriter.h"

#include <span>

struct QuestRow;

// A step of a quest, with the places where its scene leaves people.
struct PlayedStep {
    const QuestRow* quest;
    int number;
    std::string script;  // the file with its scene
    std::vector<SceneWriter::Stay> stays;
};

// Two people at the same place. The build chooses the places of people in the order of quests.tsv, but
// players may take the quests of a chapter in another order. Then a scene can put somebody where a later
// quest of the table has already left somebody else.
struct Collision {
    std::size_t step;  // the step whose scene causes the collision
    int line;          // the line in the script of that scene
    std::string who, inWhom;
    std::size_t leftBy;  // the step that has left the other person there
};

// Finds the collisions in all possible orders of play. The steps are given in the order of the table.
std::vector<Collision> findCollisions(std::span<const PlayedStep> story);
