#pragma once

#include "data/Bytes.h"

// An Ogg Vorbis file with one even tone, for tests. Its loudness is half of the most that there is.
Bytes oggTone(double seconds, double hertz = 440, int channels = 1, int rate = 44100);
