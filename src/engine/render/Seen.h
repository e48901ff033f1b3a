#pragma once

// Whether somebody may look at any frame. Tests look at few, each through `Engine::picture`; where
// this is off, the pictures in all other frames are neither read nor sent to the card.
inline bool everyFrameIsSeen = true;
