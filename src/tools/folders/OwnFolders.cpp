#include "OwnFolders.h"

Path contentFolder() { return CHECKOUT "/content"; }

Path programFolder() { return PROGRAM_FOLDER; }

Path testsFolder() { return CHECKOUT "/tests"; }
