#pragma once

// Whether somebody may look at any frame. Tests look at few frames, and only through `Engine::picture`.
// They switch this off, so that all other frames neither read textures nor send them to the card.
inline bool everyFrameIsSeen = true;
