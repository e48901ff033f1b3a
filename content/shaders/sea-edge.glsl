// The sea where another one begins. Its colour is reckoned for each point, not only at the mesh's corners.
#define EDGE
#include "sea.glsl"
