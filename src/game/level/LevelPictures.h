#pragma once

#include "render/Sprite.h"

#include <vector>

class Heart;

// Keeps the pictures of a level's place and of its tiles loaded for as long as this object lives;
// the worker thread reads them. Whatever leads into a level makes one as soon as it is seen itself:
// otherwise the level's first moments are black.
class LevelPictures {
public:
    LevelPictures(Heart& game, int level);

private:
    void take(const Asset<Sprite>& picture);

    std::vector<Asset<Sprite>> m_pictures;
};
