#pragma once

#include "data/Bytes.h"

// An Ogg Vorbis file with one even tone at half of the full loudness, for tests.
Bytes oggTone(double seconds, double hertz = 440, int channels = 1, int rate = 44100);
