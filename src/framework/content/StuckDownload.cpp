/*
 * Looks at a running download twice a second and ends it after twenty looks in a row without
 * change.
 */
#include "content/StuckDownload.h"

#include "content/AssetBundlesDownloader.h"

Routine endWhenStuck(AssetBundlesDownloader& downloader) {
    constexpr Seconds patience = 10, looks = 0.5;
    float arrived = 0;
    Seconds silent = 0;
    while (downloader.IsBusy() && silent < patience) {
        co_await seconds(looks);
        silent += looks;
        const float now = downloader.Update();
        // Any change counts, even a fall, and starts the ten seconds anew.
        if (now != arrived) silent = 0;
        arrived = now;
    }
    if (downloader.IsBusy()) downloader.Start({}, {});  // a start without files ends the last one
}
