#pragma once

#include "Uploads.h"

// Where the content server has its files: a folder on this machine, or one on the upload server. A file's name is its path below that
// folder. What goes wrong throws DataError.
struct ContentPlace {
    std::function<std::optional<Bytes>(const Path& name)> read;  // none where there is no such file
    // The old file stays until the new one is whole. Folders that lack are made.
    std::function<void(const Path& name, std::span<const std::uint8_t> content)> write;
};

ContentPlace contentHere(const Path& folder);
// What is sent lies in `desk` meanwhile.
ContentPlace contentOnServer(const UploadServer& server, const Path& folder, const Path& desk);
