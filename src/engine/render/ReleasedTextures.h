#pragma once

#include "render/Gl.h"

// Textures that nobody holds any more. They leave the card with the next picture: until then the painter may
// draw its last one once more, to let it fade.
namespace ReleasedTextures {

void add(GLuint id);  // of the current context
void drop();          // deletes them

}  // namespace ReleasedTextures
