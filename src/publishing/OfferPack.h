#pragma once

#include "Uploads.h"

// Functions for building and publishing packs of special offers. Each platform ("Android") has a folder of
// its own.

// Uploads the zip, and then its version file. Returns the errors of both with a blank between them, so a
// single blank is success.
std::string UploadToCdn(
    const UploadServer& server, const Path& zip, const Path& version, bool live, const std::string& platform);

// Raises the number in a version file by BUILD_NUMBER, or by 1 without that variable. Throws DataError when
// one of them is no number.
void ChangeVersionNumberInBundle(const Path& file);

// These two functions fetch the pack and the version that players get now, from the folder at `url`. After a
// failure they return false, and the old file stays.
bool DownloadLatestZipSync(const std::string& url, const Path& folder);
bool DownloadLatestVersionSync(const std::string& url, const Path& folder);
