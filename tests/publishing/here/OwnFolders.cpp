// Folders of the checkout in which a program is started, for those that a test has made.

#include "OwnFolders.h"

Path contentFolder() { return "content"; }

Path programFolder() { return "build/release"; }
