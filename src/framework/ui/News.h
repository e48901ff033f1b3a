#pragma once

// What only wants to tell or offer something opens by itself when nothing else has since the player came to the island; the
// rest waits until he comes again. `scene.shared<News>()`
struct News {
    bool mayBeTold = true;
};
