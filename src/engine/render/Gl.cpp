/*
 * Keeps the table `gl` filled, either with functions that do nothing or with those that `find`
 * returns.
 */
#include "render/Gl.h"

#include <fmt/format.h>

#include <stdexcept>

namespace {

// The null pointer passed in is never called; it only tells the compiler the type. The replacement
// returns zero, or nothing for void.
template <class Result, class... Taken>
auto nothing(Result (*)(Taken...)) -> Result (*)(Taken...) {
    return [](Taken...) -> Result { return Result(); };
}

GlTable emptyTable() {
    GlTable table;
#define GL_NOTHING(name) table.name = nothing(static_cast<decltype(&gl##name)>(nullptr));
    GL_FUNCTIONS(GL_NOTHING)
#undef GL_NOTHING
    return table;
}

}  // namespace

GlTable gl = emptyTable();

// Fills a table of its own first, so `gl` stays as it was if a function is missing.
void loadGl(void* (*find)(const char* name)) {
    GlTable loaded;
#define GL_LOAD(name)                                                                                        \
    loaded.name = reinterpret_cast<decltype(&gl##name)>(find("gl" #name));                                   \
    if (!loaded.name)                                                                                        \
        throw std::runtime_error("OpenGL ES 3.0 is not complete here: gl" #name " is "                       \
                                 "missing");
    GL_FUNCTIONS(GL_LOAD)
#undef GL_LOAD
    loaded.context = gl.context + 1;
    gl = loaded;
}

void unloadGl() {
    // The count goes on through unloading, so no two contexts share a number.
    const unsigned context = gl.context;
    gl = emptyTable();
    gl.context = context + 1;
}
