/*
 * Collects texture ids and deletes them in one call, but only while the context to which they
 * belong is still the current one.
 */
#include "render/ReleasedTextures.h"

#include <utility>
#include <vector>

namespace {
std::vector<GLuint> ids;
unsigned context = 0;
}  // namespace

void ReleasedTextures::add(GLuint id) {
    if (std::exchange(context, gl.context) != gl.context) ids.clear();  // they went with their context
    ids.push_back(id);
}

void ReleasedTextures::drop() {
    if (!ids.empty() && context == gl.context)
        gl.DeleteTextures(static_cast<GLsizei>(ids.size()), ids.data());
    ids.clear();
}
