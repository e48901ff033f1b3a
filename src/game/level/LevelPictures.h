#pragma once

#include "render/Sprite.h"

#include <vector>

class Heart;

// The pictures of a level's place and of its tiles. They are read on the worker, and stay for as long as one of these lives.
// Whatever leads into a level makes one as soon as it is seen itself: otherwise the level's first moments are black.
class LevelPictures {
public:
    LevelPictures(Heart& game, int level);

private:
    void take(const Asset<Sprite>& picture);

    std::vector<Asset<Sprite>> m_pictures;
};
