#pragma once

// Whether somebody may look at any frame. Tests look at few frames, and only through `Engine::picture`.
// They switch this off, so that all other frames neither read textures nor send them to the card.
inline bool everyFrameIsSeen = true;

// Whether every frame is drawn with its colours off screen, too, for who takes a picture of each: what fades
// from one picture to the next is then seen.
inline bool everyFrameIsFilmed = false;
