#pragma once

#include "render/Texture.h"

// Half as wide and high. Made here because the card's driver takes several times as long where there is no card.
Picture halved(const Picture& from);

// A picture with a coarse one, a sixteenth of its size, that is drawn in its place while it is being read again. So a picture
// may rest, and there is never a hole where it belongs.
class Coarse {
public:
    Coarse(Texture::Read read, Texture::Use use, Worker* worker);
    ~Coarse();
    Coarse(const Coarse&) = delete;
    Coarse& operator=(const Coarse&) = delete;

    // What belongs to a picture; none for those that have none.
    static Coarse* of(const Texture& whole);
    // The coarse one, once it is on the card.
    static Texture* standInFor(const Texture& whole);
    bool prepare();  // whether it is there; else it is being read

    Texture whole;

private:
    Texture m_coarse;
    bool m_there = false;
};
