#pragma once

#include "SceneWriter.h"

#include <span>

struct QuestRow;

// A step of a quest, and who comes to stand where in its scene.
struct PlayedStep {
    const QuestRow* quest;
    int number;
    std::string script;  // the file that has it
    std::vector<SceneWriter::Stay> stays;
};

// The build finds people their places in the order in which quests.tsv has the quests. Players may
// take the quests of a chapter in another order: then a scene can put somebody where somebody else
// has been left by a quest that comes later in the table.
struct Collision {
    std::size_t step;  // in which that happens
    int line;          // of its script
    std::string who, inWhom;
    std::size_t leftBy;  // the step in which that other one came there
};

// Finds collisions in any order of play. The steps are given in the order of the table.
std::vector<Collision> findCollisions(std::span<const PlayedStep> story);
