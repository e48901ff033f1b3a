#pragma once

#include "Uploads.h"

// For whoever builds and publishes packs of special offers. They lie in a folder for each platform ("Android").

// The zip first; its version only once the zip is there. Returns what went wrong with each, with a blank between.
std::string UploadToCdn(
    const UploadServer& server, const Path& zip, const Path& version, bool live, const std::string& platform);

// Adds the number of this build to a version file; 1 without "BUILD_NUMBER". Throws DataError for what is no number.
void ChangeVersionNumberInBundle(const Path& file);

// What players get at the moment, fetched from the folder at `url`. False leaves the files as they were.
bool DownloadLatestZipSync(const std::string& url, const Path& folder);
bool DownloadLatestVersionSync(const std::string& url, const Path& folder);
