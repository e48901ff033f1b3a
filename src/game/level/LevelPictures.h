#pragma once

#include "render/Sprite.h"

#include <vector>

class Heart;

// Keeps the pictures of a level's place and of its tiles loaded for as long as this object lives. The
// worker thread reads them. Popups and scenes that lead into a level make such an object at their
// beginning: otherwise the level's first moments would be black.
class LevelPictures {
public:
    LevelPictures(Heart& game, int level);

private:
    void take(const Asset<Sprite>& picture);

    std::vector<Asset<Sprite>> m_pictures;
};
