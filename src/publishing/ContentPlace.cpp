#include "ContentPlace.h"

#include <fmt/format.h>

ContentPlace contentHere(const Path& folder) {
    return {.read = [=](const Path& name) { return readFileOrThrow(folder / name); },
        .write =
            [=](const Path& name, std::span<const std::uint8_t> content) {
                const Path file = folder / name;
                std::error_code full;  // ignored, since writing the file then fails, too
                std::filesystem::create_directories(file.parent_path(), full);
                if (!replaceFile(file, content))
                    throw DataError(fmt::format("{} can't be written", file.string()));
            }};
}

ContentPlace contentOnServer(const UploadServer& server, const Path& folder, const Path& desk) {
    const Path there = server.contentRoot / folder;
    return {.read = [=](const Path& name) { return downloadSFTP(server, there / name); },
        .write =
            [=](const Path& name, std::span<const std::uint8_t> content) {
                const Path file = desk / name.filename();
                std::error_code full;
                std::filesystem::create_directories(desk, full);
                if (!replaceFile(file, content))
                    throw DataError(fmt::format("{} can't be written", file.string()));
                // A game that finds no number believes that the pack was taken back.
                const auto upload = name.string().ends_with("_version.txt") ? overwriteSFTP : uploadSFTP;
                const std::string problem = upload(server, there / name, file);
                removeAll(file);
                if (!problem.empty())
                    throw DataError(fmt::format("{} isn't uploaded: {}. Players keep what they have, and get "
                                                "nothing new until you publish again",
                        name.string(), problem));
            }};
}
