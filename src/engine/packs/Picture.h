#pragma once

#include "data/Bytes.h"

// The points of a picture: red, green, blue, alpha, from the top row down.
struct Picture {
    int width = 0;
    int height = 0;
    Bytes rgba;
};

// The form in which a pack holds a picture. It is made for fast reading: once unpacked it needs no
// further work.
Bytes packedPicture(const Picture& picture);
Picture pictureFrom(Bytes packed, std::string_view source);  // throws DataError
