#pragma once

#include "time/Routine.h"

class AssetBundlesDownloader;

// Ends what is being fetched when nothing has moved for ten seconds. Whoever waits for it doesn't wait for a server that has
// fallen silent.
Routine endWhenStuck(AssetBundlesDownloader& downloader);
