#pragma once

#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"

#include <memory>
#include <span>

// A type of node: how many of them a scene has, and what plays them.
struct NodeKind {
    NodeType type;
    std::size_t (*count)(const SingleStepContentData& scene);
    std::unique_ptr<IQuestAction> (*make)(
        CinemaPlayer& player, const SingleStepContentData& scene, std::size_t place, int id);
};
std::span<const NodeKind> nodeKinds();  // in the order of their types
