#pragma once

#include "data/FileMap.h"
#include "data/Record.h"

#include <string>
#include <vector>

// How the heroine takes what happens in the cavern: a clip of hers, and what she says to it, in English. Empty: nothing.
struct VesperCavernAnimText {
    std::string animationName, reactionText;
    RECORD(VesperCavernAnimText, animationName, reactionText)
};

struct VesperCavernAnimationsBalans {
    FileMap<std::string, std::vector<VesperCavernAnimText>> animCollection;  // by VC_AnimLype
    RECORD(VesperCavernAnimationsBalans, animCollection)
};
