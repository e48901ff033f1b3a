#pragma once

#include "time/Routine.h"

class AssetBundlesDownloader;

// Ends a download when nothing has moved for ten seconds, so that nobody waits for a server that has
// fallen silent.
Routine endWhenStuck(AssetBundlesDownloader& downloader);
