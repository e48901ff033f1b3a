#pragma once

#include "data/FileMap.h"
#include "data/Record.h"

#include <string>
#include <vector>

// One of the heroine's reactions to what happens in the cavern: her clip, and what she says, in
// English. With an empty text she says nothing.
struct VesperCavernAnimText {
    std::string animationName, reactionText;
    RECORD(VesperCavernAnimText, animationName, reactionText)
};

struct VesperCavernAnimationsBalans {
    FileMap<std::string, std::vector<VesperCavernAnimText>> animCollection;  // by the names of VC_AnimLype
    RECORD(VesperCavernAnimationsBalans, animCollection)
};
