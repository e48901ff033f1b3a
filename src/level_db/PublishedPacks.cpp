#include "PublishedPacks.h"

#include <fmt/format.h>

PublishedPacks readPublishedPacks(const Path& file) {
    const std::optional<std::string> text = readTextFileOrThrow(file);
    return text ? readRecord<PublishedPacks>(*text, file.string(), {.knownOnly = true}) : PublishedPacks();
}

Path numberFileOf(const Path& pack) {
    return pack.parent_path() / fmt::format("{}_version.txt", pack.stem().string());
}
