// The sea where another one begins: here each point is reckoned.
#define EDGE
#include "sea.glsl"
