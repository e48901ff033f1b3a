#include "content/BuiltPacks.h"

#include "base/Log.h"

namespace {

// Whether `own` is a copy of the built pack: copies have the same size and date.
bool isCopy(const Path& own, const std::filesystem::directory_entry& built) {
    std::error_code missing;
    return std::filesystem::file_size(own, missing) == built.file_size() &&
           std::filesystem::last_write_time(own, missing) == built.last_write_time();
}

}  // namespace

// The game does without packs that can't be read, or that are being built anew at this moment.
bool takeBuiltPacks(const Path& server, const Path& writable) try {
    bool fits = true;
    std::error_code none;
    for (const auto& built : std::filesystem::recursive_directory_iterator(server, none)) {
        const Path own = writable / built.path().filename();
        if (!built.is_regular_file() || built.path().extension() != ".uab" || isCopy(own, built)) continue;
        const std::optional<Bytes> pack = readFile(built);
        if (!pack) continue;
        if (replaceFile(own, *pack))
            std::filesystem::last_write_time(own, built.last_write_time(), none);
        else
            fits = false;
    }
    return fits;
} catch (const std::filesystem::filesystem_error& error) {
    logWarning("{}", error.what());
    return true;
}
