#pragma once

#include "Uploads.h"

// For whoever builds and publishes packs of special offers. They lie in a folder for each platform
// ("Android").

// Uploads the zip first, and its version only once the zip is there. Returns what went wrong with
// each, with a blank between.
std::string UploadToCdn(
    const UploadServer& server, const Path& zip, const Path& version, bool live, const std::string& platform);

// Adds the number of this build to a version file; 1 without "BUILD_NUMBER". Throws DataError for
// what is no number.
void ChangeVersionNumberInBundle(const Path& file);

// Fetches what players get at the moment from the folder at `url`. When that fails, it returns
// false and the files stay as they were.
bool DownloadLatestZipSync(const std::string& url, const Path& folder);
bool DownloadLatestVersionSync(const std::string& url, const Path& folder);
